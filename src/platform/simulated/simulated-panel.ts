/** Simulates the system UI over the app: dialogs and the in-app browser. Deliberately not in the app's style. */

interface Panel {
  element: HTMLElement
  closed: () => void
}
const panels: Panel[] = []

/** Shows an element over the app and returns a function that closes it. `closed` runs once, however it closes. */
export function openPanel(element: HTMLElement, closed: () => void): () => void {
  const panel = { element, closed }
  addEventListener('keydown', closeOnEscape, true)
  panels.push(panel)
  document.body.append(element)
  return () => close(panel)
}

function close(panel: Panel) {
  const at = panels.indexOf(panel)
  if (at < 0) return
  panels.splice(at, 1)
  panel.element.remove()
  panel.closed()
}

function closeOnEscape(event: KeyboardEvent) {
  if (event.key === 'Escape' && closeTopPanel()) event.stopPropagation()
}

/** Closes the topmost panel. Returns false when none is open. */
export function closeTopPanel(): boolean {
  const top = panels.at(-1)
  if (top) close(top)
  return top !== undefined
}

/** Creates an element with an inline style and text or children. */
export function draw(tag: string, style: string, content: string | (Node | string)[] = []): HTMLElement {
  const element = document.createElement(tag)
  element.style.cssText = style
  element.append(...[content].flat())
  return element
}

const cover =
  'position:fixed; inset:0; z-index:100000; display:grid; grid-template-rows:100%; align-items:end; justify-items:center; background:#0007'
const card =
  'box-sizing:border-box; width:min(100% - 24px, 360px); margin:12px; padding:20px; border-radius:20px;' +
  'display:flex; flex-direction:column; max-height:calc(100% - 24px);' +
  'background:#2b2d31; color:#fff; font:15px/1.5 system-ui, sans-serif; box-shadow:0 8px 40px #0008;'
const key =
  'min-height:44px; padding:0 12px; border:0; border-radius:22px; font:inherit; color:#fff; background:#ffffff24; cursor:pointer;'

/**
 * Shows a system dialog, optionally with an input field. `answer` resolves with the pressed button's name, or undefined
 * when the dialog was dismissed.
 */
export function askInPanel<Answer extends string>(
  title: string,
  text: string,
  buttons: Record<Answer, string>,
  field?: HTMLInputElement,
): { answer: Promise<Answer | undefined>; close: () => void } {
  let pressed: Answer | undefined
  let close = () => {}
  const keys = (Object.entries(buttons) as [Answer, string][]).map(([name, label]) => {
    const button = draw('button', key, label)
    button.onclick = () => {
      pressed = name
      close()
    }
    return button
  })
  const heading = draw('div', 'font-weight:600; font-size:17px', title)
  const message = draw(
    'div',
    'margin:6px 0 18px; white-space:pre-line; overflow-wrap:anywhere; overflow-y:auto',
    text,
  )
  const row = draw('div', 'display:flex; flex-wrap:wrap; gap:4px; justify-content:end', keys)
  if (field)
    field.style.cssText = 'box-sizing:border-box; width:100%; margin-bottom:18px; padding:10px; font:inherit'
  const dialog = draw('div', card, [heading, message, ...(field ? [field] : []), row])
  dialog.setAttribute('role', 'dialog')
  dialog.setAttribute('aria-label', title)
  const answer = new Promise<Answer | undefined>((resolve) => {
    close = openPanel(draw('div', cover, [dialog]), () => resolve(pressed))
  })
  ;(field ?? keys[0])?.focus()
  return { answer, close: () => close() }
}
