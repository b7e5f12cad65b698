import { shallowRef } from 'vue'

const body = () => document.body.classList

export function showDark(dark: boolean) {
  body().toggle('dark', dark)
  const page = getComputedStyle(document.body).getPropertyValue('--z-page')
  document.querySelector('meta[name=theme-color]')?.setAttribute('content', page.trim())
}

export function showLargeFont(large: boolean) {
  body().toggle('fontsize-lg', large)
  isLargeFont.value = large
}

/** For code that depends on the size of the text, such as declared row heights. */
export const isLargeFont = shallowRef(false)
