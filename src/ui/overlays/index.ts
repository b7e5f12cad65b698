export { busy } from './busy'
export {
  choose,
  confirm,
  dialog,
  prompt,
  tell,
  type DialogButton,
  type DialogField,
  type Question,
} from './dialogs'
export { dropImpatientTaps } from './impatient-taps'
export { modal, type ModalOptions } from './modal'
export type { Opened } from './opened'
export { default as Pane } from './pane.vue'
export { menu, popover, type MenuItem } from './popover'
export { closeOverlays, closeWithScreen, hasOpenOverlay, isScreenCovered, yields } from './presented'
export { default as Sheet } from './sheet.vue'
export { toast, type ToastOptions } from './toasts'
export { default as CoachMark } from './coach-mark.vue'
