import { plugin, pluginEvent } from '../plugin'
import { onPhone } from '../runtime'

export interface Keyboard {
  /** The on-screen keyboard is about to cover this many pixels. */
  onShow(listener: (height: number) => void): () => void
  /** The on-screen keyboard is about to go. */
  onHide(listener: () => void): () => void
  hide(): Promise<void>
}

const load = () => import('@capacitor/keyboard')

const phoneKeyboard: Keyboard = {
  onShow: (listener) =>
    pluginEvent(load, ({ Keyboard }) =>
      Keyboard.addListener('keyboardWillShow', ({ keyboardHeight }) => listener(keyboardHeight)),
    ),
  onHide: (listener) =>
    pluginEvent(load, ({ Keyboard }) => Keyboard.addListener('keyboardWillHide', listener)),
  hide: () => plugin(load, ({ Keyboard }) => Keyboard.hide()),
}

const wantsKeyboard = (element: EventTarget | null) =>
  element instanceof HTMLTextAreaElement ||
  (element instanceof HTMLElement && element.isContentEditable) ||
  (element instanceof HTMLInputElement &&
    !element.readOnly &&
    element.inputMode !== 'none' &&
    !/^(button|checkbox|color|file|image|radio|range|reset|submit)$/.test(element.type))

/** In a browser the keyboard covers nothing, but comes and goes with the field that is written in. */
const simulatedKeyboard: Keyboard = {
  onShow(listener) {
    const shown = ({ target, relatedTarget }: FocusEvent) => {
      if (wantsKeyboard(target) && !wantsKeyboard(relatedTarget)) listener(0)
    }
    document.addEventListener('focusin', shown)
    return () => document.removeEventListener('focusin', shown)
  },
  onHide(listener) {
    const hidden = ({ target, relatedTarget }: FocusEvent) => {
      if (wantsKeyboard(target) && !wantsKeyboard(relatedTarget)) listener()
    }
    document.addEventListener('focusout', hidden)
    return () => document.removeEventListener('focusout', hidden)
  },
  async hide() {
    if (wantsKeyboard(document.activeElement)) (document.activeElement as HTMLElement).blur()
  },
}

export const keyboard: Keyboard = onPhone ? phoneKeyboard : simulatedKeyboard
