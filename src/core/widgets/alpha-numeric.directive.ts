import type { ObjectDirective } from 'vue'
import { safely } from '@/core/screen/guard'
import { cleaned, type TextRule } from './input-rules'

const rules = new WeakMap<HTMLElement, TextRule>()

/**
 * Keeps names and ids to letters and digits, and to a length: `<Field v-alpha-num="{ alphaNum: 20 }" />`. Whoever
 * listens to the field, its v-model included, gets the clean text.
 */
export const AlphaNumeric: ObjectDirective<HTMLElement, TextRule | undefined> = {
  mounted(element, { value }) {
    rules.set(element, value ?? {})
    const clean = ({ target }: Event) =>
      safely('AlphaNumeric', 'onInputChange', undefined, () => {
        const input = target as HTMLInputElement
        const rule = rules.get(element) ?? {}
        const { value: typed, selectionStart: caret } = input
        const text = cleaned(typed, rule)
        if (text === typed) return
        input.value = text
        // A new text sends the caret to its end, and the next key would land there.
        const place = cleaned(typed.slice(0, caret ?? 0), rule).length
        if (caret !== null) input.setSelectionRange(place, place)
      })
    // Before anybody else hears of it.
    element.addEventListener('input', clean, { capture: true })
  },
  updated: (element, { value }) => void rules.set(element, value ?? {}),
}
