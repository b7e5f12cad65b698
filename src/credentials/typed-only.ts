import type { Directive } from 'vue'

const refused = ['paste', 'copy', 'cut', 'dragstart', 'drop']

/** Refuses the clipboard and dragging in a field: `<Field v-typed-only />`. */
export const vTypedOnly: Directive<HTMLElement> = {
  mounted(element) {
    for (const type of refused) element.addEventListener(type, (event) => event.preventDefault())
  },
}
