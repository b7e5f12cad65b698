import { clsConstants } from '@/core/constants'
import { AnalyticsService } from '@/core/log'
import { g, StateStoreService } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { statusBar } from '@/platform/display/status-bar'
import { showDark } from '@/ui/design'

type Theme = 'light' | 'dark'

export const themes = [
  { value: 'light', text: 'Light' },
  { value: 'dark', text: 'Dark' },
]

/** Applies the stored theme; light by default. */
export async function setTheme() {
  const key = clsConstants.LOCAL_STORAGE_THEME
  const stored = await LocalStorageService.getItem<Theme>(key)
  if (!stored) await LocalStorageService.setItem(key, 'light')
  showTheme(stored ?? 'light')
}

/** Applies a theme to the page and to the app-wide state. */
function showTheme(theme: Theme) {
  StateStoreService.set(clsConstants.LOCAL_STORAGE_THEME, theme)
  g.defaultTheme = theme
  showDark(theme !== 'light')
  themeChangeOnStatusBar()
}

/** The phone draws its bars over the app, so their signs must match the app's theme, not the system's. */
function themeChangeOnStatusBar() {
  void statusBar.suit(g.defaultTheme === 'light' ? 'light' : 'dark').catch(() => undefined)
}

/** Applies and stores a theme. It is stored per phone, not per user. */
export async function chooseTheme(choice: string) {
  const theme = choice === 'light' ? 'light' : 'dark'
  showTheme(theme)
  g.logManager.writeUserAnalytics('AppComponent', '', 'themeChanged', theme)
  const data = { type: theme, userID: g.User.userId }
  void AnalyticsService.logActivities(`THEME_${theme.toUpperCase()}`, data)
  await LocalStorageService.setItem(clsConstants.LOCAL_STORAGE_THEME, theme)
}
