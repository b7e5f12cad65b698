import { popover, type ModalOptions } from '@/ui/overlays'
import type { InfoType } from '../info-popover/contents'
import InfoPopoverComponent from '../info-popover/info-popover.component.vue'

export type { InfoType }

/**
 * Shows a help text or a coach mark at the tapped element. `text` is used only by types without a text of their own.
 * Resolves with `type` after "GOT IT" or the close button, and with nothing after "Skip", a tap outside or the back key.
 */
export const showInfoPopover = (tap: Event, type: InfoType, text?: string, options?: ModalOptions) =>
  popover(tap, InfoPopoverComponent, { type, text }, { ...options, arrow: true }).result
