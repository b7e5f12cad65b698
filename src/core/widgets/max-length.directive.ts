import type { ObjectDirective } from 'vue'
import { phoneKind } from '@/platform/runtime'

const lengths = new WeakMap<HTMLElement, number>()

/** Refuses what would make a field's text longer: `<Field v-c-max-length="8" />`. */
export const MaxLengthDirective: ObjectDirective<HTMLElement, number | string> = {
  mounted(element, { value }) {
    lengths.set(element, Number(value))

    element.addEventListener('keypress', (event) => {
      const input = event.target as HTMLInputElement
      // Enter adds nothing, and marked text gives way to the key.
      if (event.key.length > 1 || input.selectionStart !== input.selectionEnd) return
      if (input.value.length >= lengths.get(element)!) event.preventDefault()
    })
    element.addEventListener('focusin', ({ target }) => {
      const length = lengths.get(element)
      if (!length || !(target instanceof HTMLInputElement)) return
      target.maxLength = length
      if (phoneKind !== 'android') target.pattern = '-?\\d+\\.?\\d*'
    })
  },
  updated: (element, { value }) => void lengths.set(element, Number(value)),
}
