import type { DirectiveBinding } from 'vue'

const focused = new WeakMap<HTMLElement, HTMLElement>()

/** `<form v-locked="isSending">`: nothing in it can be changed meanwhile. Afterwards the client types on where they were. */
export function vLocked(form: HTMLElement, { value: isLocked }: DirectiveBinding<boolean>) {
  if (form.inert === isLocked) return
  const { activeElement } = document
  if (isLocked && activeElement instanceof HTMLElement && form.contains(activeElement))
    focused.set(form, activeElement)
  form.inert = isLocked
  if (isLocked) return
  if (activeElement === document.body) focused.get(form)?.focus()
  focused.delete(form)
}
