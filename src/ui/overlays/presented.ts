import { menuController } from '@ionic/vue'
import { closePiles } from './toast-piles'

/** An Ionic overlay element. */
interface Overlay extends HTMLElement {
  presented: boolean
  backdropDismiss?: boolean
  canDismiss?: unknown
  /** Of a toast: 0 for one that stays until it is closed. */
  duration?: number
  dismiss(data?: unknown, role?: string): Promise<boolean>
}

/** The open overlays with these tags, the topmost last. */
export const open = (tags: string) =>
  [...document.querySelectorAll<Overlay>(tags)].filter((overlay) => overlay.presented)

const sheetsAndDialogs = 'ion-modal, ion-popover, ion-alert, ion-action-sheet'

export const hasOpenOverlay = () => open(`${sheetsAndDialogs}, ion-loading`).length > 0

const shownMenu = () => document.querySelector('ion-menu.show-menu')

/** What is open above the screen: the topmost sheet or dialog, otherwise the side menu, or nothing. */
export const topOverlay = () => open(sheetsAndDialogs).at(-1) ?? shownMenu()

/** Whether the user has a sheet, a dialog or the side menu open above the screen. */
export const isScreenCovered = () => hasOpenOverlay() || shownMenu() !== null

/**
 * Ionic hides the screen from screen readers behind an overlay, and shows it again when the only overlay closes. When
 * two close together neither is the only one, and the screen would stay hidden.
 */
export function revealScreenAfterLastOverlay() {
  if (!hasOpenOverlay()) document.querySelector('ion-router-outlet')?.removeAttribute('aria-hidden')
}

/**
 * Handles the back key for overlays and returns whether it was consumed. Closes the topmost sheet or dialog,
 * unless that must be answered. A busy overlay swallows the key.
 */
export function closeOnBack(): boolean {
  if (open('ion-loading').length) return true
  const top = open(sheetsAndDialogs).at(-1)
  if (!top && shownMenu()) {
    void closeMenu()
    return true
  }
  if (top && top.backdropDismiss !== false) void top.dismiss(undefined, 'back')
  return top !== undefined
}

/**
 * Returns whether there was a toast to close. One that goes by itself stays: it must not cost the user a press. So does
 * one that waits for room, unread.
 */
export function closeTopToast(): boolean {
  const toast = open('ion-toast').findLast(
    ({ duration, style }) => !duration && style.visibility !== 'hidden',
  )
  void toast?.dismiss(undefined, 'back')
  return toast !== undefined
}

/** Closes the side menu as soon as it can: Ionic refuses to during the menu's animation. */
export async function closeMenu() {
  while (await menuController.isAnimating()) await new Promise(requestAnimationFrame)
  await menuController.close()
}

/** Overlays with this class outlive the screen that opened them. */
export const stays = 'z-stays'

/** With this class too, such an overlay closes when a notice, a push message or a link opens another screen. */
export const yields = 'z-yields'

/** Closes the overlays of the screens that a root move destroys. Toasts and the busy overlay stay. */
export function closeWithScreen() {
  for (const overlay of open(sheetsAndDialogs))
    if (!overlay.classList.contains(stays)) void overlay.dismiss(undefined, 'screen')
}

/** `ResultView` has this class until it can say that everything was accepted. */
export const mustBeRead = 'z-must-be-read'

/** A sheet with a rule for its closing keeps the user while it sends something. */
const isSending = (overlay: Overlay) =>
  typeof overlay.canDismiss === 'function' && overlay.querySelector('.z-bar [aria-busy="true"]') !== null

/**
 * Closes the side menu and the overlays of a screen that another one covers unasked, such as that of a notice. What is
 * being sent stays until its result is known, and so does a result that is no plain success.
 */
export function closeWhenCovered() {
  void closeMenu()
  for (const overlay of open(sheetsAndDialogs)) {
    const isHeld = isSending(overlay) || overlay.querySelector(`.${mustBeRead}`) !== null
    const outlives = overlay.classList.contains(stays) && !overlay.classList.contains(yields)
    if (!isHeld && !outlives) void overlay.dismiss(undefined, 'screen')
  }
}

/** Closes every overlay, for the end of a session. */
export function closeOverlays() {
  closePiles()
  for (const overlay of open(`${sheetsAndDialogs}, ion-loading, ion-toast`))
    void overlay.dismiss(undefined, 'session')
}
