import { clsConstants as c } from '@/core/constants'
import { g, StateStoreService } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { showLargeFont } from '@/ui/design'

export const fontSizes = [
  { value: 'normal', text: 'Normal' },
  { value: 'big', text: 'Large' },
]

const keyOf = (userId: string) => `${c.LOCAL_STORAGE_FONT_SIZE}_${userId}`

function show(choice: string) {
  const size = choice === 'normal' ? 'normal' : 'big'
  g.User.defaultFontSize = size
  StateStoreService.set(keyOf(g.User.userId), size)
  showLargeFont(size === 'big')
  return size
}

/** Applies the user's stored font size; normal by default. */
export async function showStoredFontSize() {
  const { userId } = g.User
  const stored = await LocalStorageService.getItem<string>(keyOf(userId))
  if (g.User.userId === userId) show(!stored || stored === 'undefined' ? g.User.defaultFontSize : stored)
}

/** Applies and stores a font size, which each user has for themselves. */
export async function chooseFontSize(choice: string) {
  const size = show(choice)
  g.logManager.writeUserAnalytics('AppComponent', '', 'FontChanged', size)
  await LocalStorageService.setItem(keyOf(g.User.userId), size)
}
