import { closeOnBack, closeTopToast } from '@/ui/overlays/presented'
import { ask, current, depth, isMoving } from './moves'

let atRoot: () => unknown = () => {}

/** What the back key does when nothing is open and only one screen stands: the shell decides. */
export function onBackAtRoot(handler: () => unknown) {
  atRoot = handler
}

/**
 * The back key, wherever it was pressed: first what lies open above the screen, then the screen itself, then
 * the way back.
 */
export function pressBack() {
  if (!closeOnBack() && !closeTopToast()) leave()
}

/** An arrow on the screen. It means the screen, whatever a toast is saying meanwhile. */
export function tapBack() {
  if (!closeOnBack()) leave()
}

function leave() {
  if (isMoving() || current.value?.back()) return
  if (depth.value > 1) ask({ kind: 'back', steps: 1 })
  else atRoot()
}

/**
 * A browser's back button presses our key. The page keeps one entry of the history below itself; when the browser
 * goes there it returns at once, so there is always a way back to press.
 */
export function listenToBrowserBack(press = pressBack) {
  const standsAbove = () => (history.state as { zolt?: string } | null)?.zolt === 'above'
  // Browsers skip entries that were made without the person having touched the page.
  const standAbove = () => {
    if (standsAbove()) return
    history.replaceState({ zolt: 'below' }, '')
    history.pushState({ zolt: 'above' }, '')
  }
  addEventListener('click', standAbove, true)
  addEventListener('keydown', standAbove, true)
  addEventListener('popstate', () => {
    if (standsAbove()) return
    history.forward()
    press()
  })
}
