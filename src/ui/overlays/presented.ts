/** An overlay that Ionic has put above the screens. */
interface Overlay extends HTMLElement {
  presented: boolean
  backdropDismiss?: boolean
  dismiss(data?: unknown, role?: string): Promise<boolean>
}

const open = (tags: string) =>
  [...document.querySelectorAll<Overlay>(tags)].filter((overlay) => overlay.presented)

const sheetsAndDialogs = 'ion-modal, ion-popover, ion-alert, ion-action-sheet'

export const hasOpenOverlay = () => open(`${sheetsAndDialogs}, ion-loading`).length > 0

/**
 * The back key, as far as it concerns what lies above the screen: true when it has been used up. It closes the
 * topmost sheet or dialog, unless that must be answered; it never gets past a busy overlay.
 */
export function closeOnBack(): boolean {
  if (open('ion-loading').length) return true
  const menu = document.querySelector<HTMLIonMenuElement>('ion-menu.show-menu')
  const top = open(sheetsAndDialogs).at(-1)
  if (!top && menu) {
    void closeMenu(menu)
    return true
  }
  if (top && top.backdropDismiss !== false) void top.dismiss(undefined, 'back')
  return top !== undefined
}

/** True when there was a toast to close. */
export function closeTopToast(): boolean {
  const toast = open('ion-toast').at(-1)
  void toast?.dismiss(undefined, 'back')
  return toast !== undefined
}

/** Ionic refuses while the menu still moves. */
async function closeMenu(menu: HTMLIonMenuElement) {
  while (menu.classList.contains('show-menu') && !(await menu.close()))
    await new Promise((resolve) => setTimeout(resolve, 50))
}

/** Overlays with this class outlive the screen that opened them. */
export const stays = 'z-stays'

/** When a root move destroys the screens, what they opened goes with them. Toasts and the busy overlay stay. */
export function closeWithScreen() {
  for (const overlay of open(sheetsAndDialogs))
    if (!overlay.classList.contains(stays)) void overlay.dismiss(undefined, 'screen')
}

/** When a session ends nothing may be left open that belongs to it. */
export function closeOverlays() {
  for (const overlay of open(`${sheetsAndDialogs}, ion-loading, ion-toast`))
    void overlay.dismiss(undefined, 'session')
}
