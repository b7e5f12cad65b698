import type { ObjectDirective } from 'vue'
import { phoneKind } from '@/platform/runtime'
import { isAcceptable, type NumberRule } from './input-rules'

const rules = new WeakMap<HTMLElement, NumberRule>()

/** A field's text and selection. Fields of the type "number" have no selection. */
interface FieldState {
  text: string
  start: number | null
  end: number | null
}

function stateOf({ target }: Event): FieldState {
  const { value, selectionStart, selectionEnd } = target as HTMLInputElement
  return { text: value, start: selectionStart, end: selectionEnd }
}

const isSame = (a: FieldState, b: FieldState) => a.text === b.text && a.start === b.start && a.end === b.end

/**
 * Restricts a field to numbers: `<Field v-numeric-dir="{ precision: 4 }" />`. Input that would make the number invalid
 * is undone before other listeners see it, so the bound value does not change.
 *
 * After a rejected point or comma, further typing at that place is rejected too; otherwise "499.75" would become 49975
 * in a field for whole numbers, and "105,50" a price of 10550. Deleting, tapping the field or moving the caret ends that.
 */
export const NumericDirective: ObjectDirective<HTMLElement, NumberRule | undefined> = {
  mounted(element, { value }) {
    rules.set(element, value ?? {})
    let previous: FieldState = { text: '', start: null, end: null }
    let rejectedPointAt: FieldState | undefined

    // Read before every input, because the page may have changed the text since the last one.
    const remember = (event: Event) => void (previous = stateOf(event))
    const unblock = () => void (rejectedPointAt = undefined)
    element.addEventListener('focusin', remember)
    element.addEventListener('compositionstart', remember)
    // While a keyboard composes, the browser selects the composed text; restoring that would let the next key replace it.
    element.addEventListener('beforeinput', (event) => event.isComposing || remember(event))
    element.addEventListener('focusin', unblock)
    element.addEventListener('pointerdown', unblock)
    // Backspace in an empty field causes no input event.
    element.addEventListener('keydown', ({ key }) => key === 'Backspace' && unblock())

    const check = (event: Event) => {
      const input = event.target as HTMLInputElement
      const { inputType = '', data } = event as Partial<InputEvent>
      // What a keyboard has composed is typed, too.
      const isPasted = inputType.startsWith('insertFrom') && inputType !== 'insertFromComposition'
      const caret = input.selectionStart
      // The decimal keypad of an iPhone has one separator, in some regions the comma.
      if (phoneKind === 'ios' && data === ',' && !isPasted && caret)
        input.setRangeText('.', caret - 1, caret, 'end')
      const isBlocked = !isPasted && rejectedPointAt && isSame(rejectedPointAt, previous)
      // Deleting is always allowed: it is the only way to get rid of an invalid text that the page has put in.
      if (inputType.startsWith('delete') || (!isBlocked && isAcceptable(input.value, rules.get(element)))) {
        unblock()
        return remember(event)
      }
      event.stopImmediatePropagation()
      // A keyboard that composes words sends the whole text so far, not only the last key.
      if (!isPasted && /[.,]$/.test(data ?? '')) rejectedPointAt = previous
      input.value = previous.text
      if (previous.start !== null) input.setSelectionRange(previous.start, previous.end)
    }
    element.addEventListener('input', check, { capture: true })
  },
  updated: (element, { value }) => void rules.set(element, value ?? {}),
}
