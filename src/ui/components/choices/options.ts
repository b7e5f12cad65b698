/** One option of `Tabs`, `Chips`, `Choice` or `Radios`. */
export interface Option<T> {
  value: T
  text: string
  /** A number shown after the text, such as the rows in a tab. */
  count?: number
  /** `Tabs` only: shows a dot for new content. */
  unread?: boolean
  /** `Tabs` only: a second line, and the id of the tab's element. */
  detail?: string
  id?: string
  disabled?: boolean
}
export type Key = string | number | boolean

const steps: Record<string, number> = { ArrowLeft: -1, ArrowUp: -1, ArrowRight: 1, ArrowDown: 1 }

/** The arrow keys choose among the buttons of a group. */
export function moveByArrows(event: KeyboardEvent) {
  const step = steps[event.key]
  const group = event.currentTarget as HTMLElement
  const buttons = [...group.querySelectorAll<HTMLButtonElement>('button:enabled')]
  const at = buttons.indexOf(event.target as HTMLButtonElement)
  if (!step || at < 0) return
  event.preventDefault()
  const next = buttons[(at + step + buttons.length) % buttons.length]!
  next.focus()
  next.click()
}
