import { noteBackKey } from '@/ui/overlays/impatient-taps'
import { closeOnBack, closeTopToast, open } from '@/ui/overlays/presented'
import { ask, current, depth, isMoving } from './moves'

let atRoot: () => unknown = () => {}

/** Sets the back key's handler for when no overlay is open and the stack holds a single screen. */
export function onBackAtRoot(handler: () => unknown) {
  atRoot = handler
}

/** Handles the back key: closes the topmost overlay or lasting toast, else asks the screen, else goes back. */
export function pressBack() {
  // A busy overlay swallows the key, and what it covers comes into view again by itself.
  if (!open('ion-loading').length) noteBackKey()
  if (!closeOnBack() && !closeTopToast()) leave()
}

/** Handles a back arrow on the screen. Unlike the back key, it ignores toasts. */
export function tapBack() {
  if (!closeOnBack()) leave()
}

function leave() {
  if (isMoving() || current.value?.back()) return
  if (depth.value > 1) ask({ kind: 'back', steps: 1 })
  else atRoot()
}

/**
 * Makes the browser's back button act as the back key. One extra history entry is kept below the page; when the browser
 * goes there it is sent forward again, so the button always stays usable.
 */
export function listenToBrowserBack(press = pressBack) {
  const isOnTopEntry = () => (history.state as { zolt?: string } | null)?.zolt === 'above'
  // Browsers skip history entries that were added without user interaction.
  const addTopEntry = () => {
    if (isOnTopEntry()) return
    history.replaceState({ zolt: 'below' }, '')
    history.pushState({ zolt: 'above' }, '')
  }
  addEventListener('click', addTopEntry, true)
  addEventListener('keydown', addTopEntry, true)
  addEventListener('popstate', () => {
    if (isOnTopEntry()) return
    history.forward()
    press()
  })
}
