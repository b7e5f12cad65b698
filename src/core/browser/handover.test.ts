// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { watch } from 'vue'
import { back, goByName, root, route, settled, trouble } from '@/ui/stack'
import { drawn, showWith } from '@/ui/stack/moves'
import { handover } from './handover'
import { ParamService } from './param-service'

const screens = {
  needhelp: handover<'needhelp', string>('needhelp'),
  links: handover<'links', string>('links'),
}
const { needhelp: help, links } = screens

/** Each screen that was created, with the record that it took. */
let created: [name: string, record: string | undefined][] = []
const load = vi.fn(async () => ({ default: {} }))
const transition = vi.fn(async () => {})

// Stands in for the outlet.
for (const name of ['needhelp', 'links', 'profile'] as const) route(name, load)
showWith(transition)
watch(drawn, (entries) => {
  for (const entry of entries.filter(({ element }) => !element)) {
    entry.element = document.createElement('div')
    created.push([entry.name, screens[entry.name as keyof typeof screens]?.take()])
  }
})
vi.spyOn(trouble, 'report').mockImplementation(() => {})

beforeEach(async () => {
  root('profile')
  await settled()
  created = []
})

async function openHelpByName() {
  back()
  goByName('needhelp')
  await settled()
  return created.at(-1)
}

test('quick taps open each screen with the record of its own tap', async () => {
  help.go('A')
  links.replace('B')
  help.root('C')
  await settled()
  expect(created).toEqual([
    ['needhelp', 'A'],
    ['links', 'B'],
    ['needhelp', 'C'],
  ])
})

test.each([
  ['while the screen loads', () => help.go('B')],
  ['during the transition', () => transition.mockImplementationOnce(async () => help.go('B'))],
])('a second tap %s neither replaces the record nor leaves its own behind', async (_, tapAgain) => {
  help.go('A')
  tapAgain()
  await settled()
  expect(created).toEqual([['needhelp', 'A']])
  expect(await openHelpByName()).toEqual(['needhelp', undefined])
})

test('a screen that cannot do without its record is not opened by name', async () => {
  const loadForm = vi.fn(async () => ({ default: {} }))
  route('setmpin', loadForm, 'needsRecord')
  goByName('/setmpin')
  await settled()
  expect([created.length, loadForm.mock.calls.length]).toEqual([1, 0])
  back()
  root('setmpin')
  await settled()
  expect(loadForm).toHaveBeenCalledOnce()
})

test('a move that fails leaves no record behind', async () => {
  load.mockRejectedValueOnce(new Error('offline'))
  help.go('A')
  expect(await openHelpByName()).toEqual(['needhelp', undefined])
})

test('a move that is still waiting when the session ends gets no record', async () => {
  help.go('A')
  delete ParamService.myParam
  await settled()
  expect(created).toEqual([['needhelp', undefined]])
})

test('a record put before going back reaches the screen below, and no later one', async () => {
  help.go('A')
  links.go('B')
  await settled()
  const returnedWith = vi.fn()
  transition.mockImplementationOnce(async () => returnedWith(help.take()))
  help.put('stop')
  back()
  await settled()
  expect(returnedWith).toHaveBeenCalledWith('stop')

  help.put('stop')
  back()
  await settled()
  expect(await openHelpByName()).toEqual(['needhelp', undefined])
})
