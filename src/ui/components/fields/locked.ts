import type { DirectiveBinding } from 'vue'

/** The field that had the focus when its form was locked. */
const left = new WeakMap<HTMLElement, HTMLElement>()

/** `<form v-locked="isSending">`: nothing in it can be changed meanwhile. Afterwards the client types on where they were. */
export function vLocked(form: HTMLElement, { value: isLocked }: DirectiveBinding<boolean>) {
  if (form.inert === isLocked) return
  const { activeElement } = document
  if (isLocked && activeElement instanceof HTMLElement && form.contains(activeElement)) {
    left.set(form, activeElement)
    // An iPhone would go on writing into it.
    activeElement.blur()
  }
  form.inert = isLocked
  if (isLocked) return
  if (activeElement === document.body) left.get(form)?.focus()
  left.delete(form)
}
