import type { ObjectDirective } from 'vue'
import { isAcceptable, type NumberRule } from './input-rules'

const rules = new WeakMap<HTMLElement, NumberRule>()

/**
 * Keeps a field to numbers: `<Field v-numeric-dir="{ precision: 4 }" />`. A key that spoils the number is taken
 * back, and nobody else hears of it: the bound value stays as it was.
 */
export const NumericDirective: ObjectDirective<HTMLElement, NumberRule | undefined> = {
  mounted(element, { value }) {
    rules.set(element, value ?? {})
    let previousValue = ''
    // The page may have filled the field, or changed it since the last key.
    const remember = ({ target }: Event) => void (previousValue = (target as HTMLInputElement).value)
    element.addEventListener('focusin', remember)
    element.addEventListener('beforeinput', remember)
    const check = (event: Event) => {
      const input = event.target as HTMLInputElement
      // Deleting never spoils a number; it gets rid of a text that was none.
      const deletes = event instanceof InputEvent && event.inputType.startsWith('delete')
      if (deletes || isAcceptable(input.value, rules.get(element))) return remember(event)
      event.stopImmediatePropagation()
      const caret = input.selectionStart
      input.value = previousValue
      // Fields of the type "number" have no caret that could be set.
      if (caret) input.setSelectionRange(caret - 1, caret - 1)
    }
    element.addEventListener('input', check, { capture: true })
  },
  updated: (element, { value }) => void rules.set(element, value ?? {}),
}
