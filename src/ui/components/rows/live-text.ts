import type { Directive } from 'vue'

/**
 * `<span v-live="price" />` shows a text that changes many times a second. It is changed in place: a new text node
 * for each tick, as `{{ }}` makes it, has styles and layout worked out far beyond the price.
 */
export const vLive: Directive<HTMLElement, string> = {
  created: (element, { value }) => void element.append(value),
  updated(element, { value, oldValue }) {
    if (value !== oldValue) element.firstChild!.nodeValue = value
  },
}
