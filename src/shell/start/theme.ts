import { clsConstants } from '@/core/constants'
import { g, StateStoreService } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { phoneKind } from '@/platform/runtime'
import { statusBar } from '@/platform/status-bar'
import { showDark } from '@/ui/design'

type Theme = 'light' | 'dark'

/** The theme that the phone was left with; light at first. */
export async function setTheme() {
  const key = clsConstants.LOCAL_STORAGE_THEME
  const stored = await LocalStorageService.getItem<Theme>(key)
  if (!stored) await LocalStorageService.setItem(key, 'light')
  showTheme(stored ?? 'light')
}

/** Shows a theme from now on, here and in everything that asks for it. */
function showTheme(theme: Theme) {
  StateStoreService.set(clsConstants.LOCAL_STORAGE_THEME, theme)
  g.defaultTheme = theme
  showDark(theme !== 'light')
  themeChangeOnStatusBar()
}

/** An iPhone draws its status bar over the app, so the signs in it must suit the theme. */
export function themeChangeOnStatusBar() {
  if (phoneKind !== 'ios') return
  void statusBar.suit(g.defaultTheme === 'light' ? 'light' : 'dark').catch(() => undefined)
}

/** The choice holds for the phone, whoever uses it. */
export async function chooseTheme(choice: string) {
  const theme = choice === 'light' ? 'light' : 'dark'
  showTheme(theme)
  g.logManager.writeUserAnalytics('AppComponent', '', 'themeChanged', theme)
  await LocalStorageService.setItem(clsConstants.LOCAL_STORAGE_THEME, theme)
}
