// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { createApp, h, nextTick, reactive, type Component, type SetupContext } from 'vue'
import { Entry, entryKey } from '@/ui/stack/entry'
import {
  CardSlider,
  CheckBox,
  CodeBoxes,
  failed,
  Field,
  Keypad,
  loading,
  Price,
  priceText,
  RadioSheet,
  ready,
  SwipeToConfirm,
  WhenLoaded,
} from '.'

vi.mock('../overlays/sheet.vue', () => ({
  default: (_: unknown, { slots }: SetupContext) => h('div', [slots.header?.(), slots.default?.()]),
}))

/** Mounts a component with properties that the test can change. */
function show(component: unknown, given: Record<string, unknown>, slots = {}) {
  const props = reactive(given)
  const place = document.body.appendChild(document.createElement('div'))
  createApp({ render: () => h(component as Component, { ...props }, slots) }).mount(place)
  return { props, place, text: () => place.textContent?.replace(/\s/g, '') }
}

test('a tick changes a price and its tint in place', async () => {
  const { props, place } = show(Price, { value: '0.00' })
  const price = place.querySelector('span')!
  const text = price.firstChild
  Object.assign(props, { value: '1010.05', tint: 'uptrend-bg' })
  await nextTick()
  expect([price.textContent, price.className]).toEqual(['1,010.05', 'z-price uptrend-bg'])
  expect(price.firstChild).toBe(text)
})

test.each([
  ['999.95', '999.95'],
  ['1234567.5', '12,34,567.5'],
  ['83.1475', '83.1475'],
  ['-1250.00', '-1,250.00'],
  ['21000.00-22000.00', '21,000.00-22,000.00'],
  ['12,34,567', '12,34,567'],
  ['-', '-'],
])('the price %s reads %s', (price, text) => expect(priceText(price)).toBe(text))

const orders = ready(['A', 'B'])
test.each([
  [loading<string[]>(), 'grey rows'],
  [orders, 'A, B'],
  [loading(orders), 'A, B'],
  [failed('Not loaded.', orders)(), 'Not loaded. Try again A, B'],
  [failed<string[]>('Not loaded.')(), 'Not loaded. Try again'],
  [ready<string[]>([]), 'No orders'],
  [loading(ready<string[]>([])), 'grey rows'],
  // Nobody knows whether there are none.
  [failed('Not loaded.', ready<string[]>([]))(), 'Not loaded. Try again'],
])('%o shows "%s"', (value, shown) => {
  const slots = { default: ({ data }: { data: string[] }) => data.join(', '), loading: () => 'grey rows' }
  const { text } = show(WhenLoaded, { value, empty: 'No orders', onRetry: () => {} }, slots)
  expect(text()).toBe(shown.replace(/\s/g, ''))
})

test('the card in view stays drawn when the cards change places', async () => {
  const cards = [...'abcd']
  const given = { modelValue: 0, items: cards, id: (card: string) => card, label: 'Scrips' }
  const { props, text } = show(CardSlider, given, { default: ({ item }: { item: string }) => item })
  expect(text()).toBe('ab')
  Object.assign(props, { modelValue: 3, items: cards.toReversed() })
  await nextTick()
  expect(text()).toBe('ba')
})

test('at the end of a strip of narrow cards the last one is in view', () => {
  vi.useFakeTimers()
  const slid = vi.fn()
  const given = { items: [...'abc'], id: (card: string) => card, label: 'Scrips', width: 60 }
  const { place } = show(CardSlider, { ...given, 'onUpdate:modelValue': slid })
  const strip = place.querySelector('.z-cards')!
  for (const [name, value] of Object.entries({ clientWidth: 100, scrollWidth: 180, scrollLeft: 80 }))
    Object.defineProperty(strip, name, { value })
  strip.dispatchEvent(new Event('scroll'))
  vi.runAllTimers()
  vi.useRealTimers()
  expect(slid).toHaveBeenCalledExactlyOnceWith(2)
})

test('an order is sent by a whole swipe, a key or a screen reader, never by a tap or half a swipe', () => {
  const confirm = vi.fn()
  const { place } = show(SwipeToConfirm, { text: 'Swipe to buy', onConfirm: confirm })
  const button = place.querySelector('button')!
  Object.defineProperty(button, 'clientWidth', { value: 300 })
  button.setPointerCapture = () => {}
  const swipe = (to: number) => {
    const at = (type: string, clientX: number, isPrimary = true) =>
      button.dispatchEvent(new PointerEvent(type, { clientX, isPrimary, bubbles: true }))
    at('pointerdown', 10)
    // What a second finger does at the far end changes nothing.
    at('pointerup', 305, false)
    at('pointermove', to)
    at('pointermove', 305, false)
    at('pointerup', to)
  }
  button.dispatchEvent(new MouseEvent('click', { detail: 1 }))
  swipe(150)
  expect(confirm).not.toHaveBeenCalled()
  swipe(305)
  button.dispatchEvent(new MouseEvent('click', { detail: 0 }))
  button.dispatchEvent(new MouseEvent('click', { detail: 1, buttons: 1 }))
  expect(confirm).toHaveBeenCalledTimes(3)
})

test.each([true, false])('a tap on a mixed box selects all (its value was %s)', (modelValue) => {
  const { props, place } = show(CheckBox, {
    modelValue,
    mixed: true,
    'onUpdate:modelValue': (on: boolean) => (props.modelValue = on),
  })
  const box = place.querySelector('button')!
  expect(box.getAttribute('aria-checked')).toBe('mixed')
  box.click()
  expect(props.modelValue).toBe(true)
})

test('a sheet of radios marks only what its caller has accepted', async () => {
  const onPick = vi.fn()
  const options = ['A', 'B'].map((text) => ({ value: text, text }))
  const { place } = show(RadioSheet, {
    open: true,
    staysOpen: true,
    title: 'Bank',
    options,
    chosen: 'A',
    onPick,
  })
  for (const radio of place.querySelectorAll('button')) radio.click()
  await nextTick()
  expect(onPick.mock.calls).toEqual([['A'], ['B']])
  expect(place.querySelector('[aria-checked=true]')!.textContent).toBe('A')
})

test('a sheet of radios searches from the third letter on, after a pause', async () => {
  vi.useFakeTimers()
  const { place, text } = show(RadioSheet, {
    open: true,
    title: '',
    search: 'Search',
    searchesLate: true,
    empty: 'None',
    options: ['BANK', 'AUTO'].map((name) => ({ value: name, text: name })),
  })
  const type = async (typed: string, pause: number) => {
    const input = place.querySelector('input')!
    input.value = typed
    input.dispatchEvent(new Event('input'))
    await nextTick()
    await vi.advanceTimersByTimeAsync(pause)
    return text()
  }
  expect(await type('ba', 500)).toBe('BANKAUTO')
  expect(await type('ban', 499)).toBe('BANKAUTO')
  expect(await type('ban', 1)).toBe('BANK')
  expect(await type('ba', 0)).toBe('BANKAUTO')
  expect(await type('xyz', 500)).toBe('None')
  vi.useRealTimers()
})

test('a field shows what the page makes of the text, also when that stays the same', async () => {
  const { props, place } = show(Field, {
    modelValue: 'AB',
    'onUpdate:modelValue': (text: string) => (props.modelValue = text.slice(0, 2)),
  })
  const input = place.querySelector('input')!
  input.value = 'ABC'
  input.dispatchEvent(new Event('input'))
  await nextTick()
  await nextTick()
  expect(input.value).toBe('AB')
})

test('a code is complete with its last digit, by keypad or keyboard', async () => {
  const complete = vi.fn()
  const common = { modelValue: '123', length: 4, onComplete: complete }
  const keys = show(Keypad, common).place
  ;[...keys.querySelectorAll('button')].find((key) => key.textContent?.trim() === '7')!.click()
  const input = show(CodeBoxes, { ...common, label: 'OTP' }).place.querySelector('input')!
  input.value = '12 a389'
  input.dispatchEvent(new Event('input'))
  expect(complete.mock.calls).toEqual([['1237'], ['1238']])
})

test('two thumbs that overlap on the keypad type both digits, in the order in which they came down', async () => {
  const { props, place } = show(Keypad, {
    length: 6,
    modelValue: '',
    'onUpdate:modelValue': (code: string) => (props.modelValue = code),
  })
  const [one, two] = [...place.querySelectorAll('button')].map((target) => ({ target }))
  const touch = (type: string, finger: typeof one, touches: (typeof one)[], changedTouches = [finger]) => {
    const event = new Event(type, { bubbles: true, cancelable: true })
    finger!.target.dispatchEvent(Object.assign(event, { touches, changedTouches }))
  }
  touch('touchstart', one, [one])
  touch('touchstart', two, [one, two])
  touch('touchend', two, [one])
  touch('touchend', one, [])
  await vi.waitFor(() => expect(props.modelValue).toBe('12'))
  // Both at the same moment: each key is told of both.
  for (const finger of [one, two]) {
    touch('touchstart', finger, [one, two], [one, two])
    await nextTick()
  }
  await vi.waitFor(() => expect(props.modelValue).toBe('1212'))
})

test.each([
  ['takes the focus', false, 0],
  ['leaves the focus in a field that the user has chosen meanwhile', true, 1],
])('after the transition, the first field of a screen %s', (_, hasChosen, expected) => {
  const entry = new Entry('form', {}, {})
  const page = (entry.element = document.body.appendChild(document.createElement('div')))
  createApp(() => [h(Field, { label: 'Old', focus: true }), h(Field, { label: 'New' })])
    .provide(entryKey, entry)
    .mount(page)
  const fields = page.querySelectorAll('input')
  if (hasChosen) fields[1]!.focus()
  entry.didEnter()
  expect(document.activeElement).toBe(fields[expected])
})
