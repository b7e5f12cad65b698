// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest'
import { createApp, defineComponent, h, ref, vModelText, withDirectives, type Directive } from 'vue'
import { AlphaNumeric } from './alpha-numeric.directive'
import { isAcceptable, type NumberRule } from './input-rules'
import { MaxLengthDirective } from './max-length.directive'
import { NumericDirective } from './numeric.directive'

const device = vi.hoisted(() => ({ phoneKind: 'android' }))
vi.mock('@/platform/runtime', async (original) => ({
  ...(await original<object>()),
  get phoneKind() {
    return device.phoneKind
  },
}))
afterEach(() => void (device.phoneKind = 'android'))

/** A field with a rule, bound to a text. */
function field(rule: Directive<HTMLElement>, value: unknown, text = '') {
  const bound = ref(text)
  const place = document.body.appendChild(document.createElement('div'))
  const view = defineComponent(
    () => () =>
      h('div', [
        withDirectives(h('input', { 'onUpdate:modelValue': (now: string) => (bound.value = now) }), [
          [vModelText, bound.value],
        ]),
      ]),
  )
  createApp(defineComponent(() => () => withDirectives(h(view), [[rule, value]]))).mount(place)
  const input = place.querySelector('input')!
  const enter = (now: string) => {
    input.dispatchEvent(new InputEvent('beforeinput', { bubbles: true, inputType: 'insertText' }))
    input.value = now
    input.dispatchEvent(new InputEvent('input', { bubbles: true, inputType: 'insertText' }))
    return [input.value, bound.value]
  }
  /** Presses keys at the caret: "<" is backspace, "^" a tap on the field. */
  const type = (keys: string, inputType = 'insertText') => {
    for (const key of keys) {
      if (key === '^') {
        input.dispatchEvent(new Event('pointerdown', { bubbles: true }))
        continue
      }
      const deletes = key === '<'
      const [start, end] = [input.selectionStart! - Number(deletes), input.selectionEnd!]
      const inserted = deletes ? '' : key
      const init = {
        bubbles: true,
        inputType: deletes ? 'deleteContentBackward' : inputType,
        data: inserted,
      }
      input.dispatchEvent(new InputEvent('beforeinput', init))
      input.value = input.value.slice(0, start) + inserted + input.value.slice(end)
      input.setSelectionRange(start + inserted.length, start + inserted.length)
      input.dispatchEvent(new InputEvent('input', init))
    }
    return [input.value, bound.value]
  }
  return { input, enter, type }
}

const signed: NumberRule = { allowSign: true }
const whole: NumberRule = { allowDecimals: false }
test.each<[string, NumberRule, boolean]>([
  ['', {}, true],
  ['.', {}, true],
  ['12.34', {}, true],
  ['12.345', {}, false],
  ['12.345', { precision: '4' }, true],
  ['1.2.3', {}, false],
  ['1e5', {}, false],
  ['-5', {}, false],
  ['-.', signed, true],
  ['12.3', whole, false],
  ['-', { ...whole, ...signed }, false],
  ['-12', { ...whole, ...signed }, true],
])('"%s" under %o is acceptable: %s', (text, rule, answer) => expect(isAcceptable(text, rule)).toBe(answer))

test('a spoilt number goes back to what it was, also in a field that came filled', () => {
  const { input, enter } = field(NumericDirective, undefined, '105.50')
  expect(enter('105.505')).toEqual(['105.50', '105.50'])
  expect(enter('105.5')).toEqual(['105.5', '105.5'])
  input.value = '3,120.00'
  input.dispatchEvent(new InputEvent('beforeinput', { bubbles: true }))
  input.value = '3,120.0'
  input.dispatchEvent(new InputEvent('input', { bubbles: true, inputType: 'deleteContentBackward' }))
  expect(input.value).toBe('3,120.0')
})

test.each<[string, NumberRule, string]>([
  ['499.75', whole, '499'],
  ['.5', whole, ''],
  ['1.2.3', {}, '1.2'],
  ['105,50', {}, '105'],
  ['1 000', whole, '1000'],
  ['10.5<25', whole, '125'],
  ['10.^0', whole, '100'],
])('a rejected point or comma never joins digits: typing "%s" under %o gives "%s"', (keys, rule, text) =>
  expect(field(NumericDirective, rule).type(keys)).toEqual([text, text]),
)

test.each<[string, NumberRule, string]>([
  ['2800,50', {}, '2800.50'],
  ['105,5,0', {}, '105.5'],
  ['105,50', whole, '105'],
])('on an iPhone the comma is the point: typing "%s" under %o gives "%s"', (keys, rule, text) => {
  device.phoneKind = 'ios'
  expect(field(NumericDirective, rule).type(keys)).toEqual([text, text])
  // Keyboards that compose
  expect(field(NumericDirective, rule).type(keys, 'insertFromComposition')).toEqual([text, text])
})

test('on an iPhone a pasted comma is no point', () => {
  device.phoneKind = 'ios'
  expect(field(NumericDirective, {}, '105').type(',', 'insertFromPaste')).toEqual(['105', '105'])
})

test('a key rejected during a composition does not leave the number selected', () => {
  const { input, type } = field(NumericDirective, whole)
  type('49')
  const init = { bubbles: true, inputType: 'insertCompositionText', data: '49x', isComposing: true }
  input.setSelectionRange(0, 2)
  input.dispatchEvent(new InputEvent('beforeinput', init))
  input.value = '49x'
  input.dispatchEvent(new InputEvent('input', init))
  expect(type('5')).toEqual(['495', '495'])
})

test('digits typed after a rejected point do not replace a selected quantity', () => {
  const { input, type } = field(NumericDirective, whole, '100')
  input.setSelectionRange(0, 3)
  expect(type('.5')).toEqual(['100', '100'])
})

test.each([
  [{ alphaNum: 20 }, 'My List!', 'MyList'],
  [{ alphaNum: 20 }, 'ABCDEFGHIJKLMNOPQRSTUVWXY', 'ABCDEFGHIJKLMNOPQRST'],
  [{ alphaNumChar: 10 }, 'AB_12-x', 'AB_12-x'],
  [{ alphaNumChar: 10 }, 'AB 12', 'AB12'],
  [undefined, '98 765#43210', '9876543210'],
])('under %o a pasted "%s" is kept, and bound, as "%s"', (rule, text, kept) =>
  expect(field(AlphaNumeric, rule).enter(text)).toEqual([kept, kept]),
)

test('after a refused key in the middle of a name, typing goes on there', () => {
  const { input } = field(AlphaNumeric, { alphaNum: 20 })
  input.value = 'My List'
  input.setSelectionRange(3, 3)
  input.dispatchEvent(new InputEvent('input', { bubbles: true }))
  expect([input.value, input.selectionStart]).toEqual(['MyList', 2])
})

test('a full field takes no further key, but one in the place of marked text', () => {
  const { input } = field(MaxLengthDirective, 8, '12345678')
  const press = () =>
    input.dispatchEvent(new KeyboardEvent('keypress', { key: '9', bubbles: true, cancelable: true }))
  input.setSelectionRange(8, 8)
  expect(press()).toBe(false)
  input.setSelectionRange(0, 8)
  expect(press()).toBe(true)
})
