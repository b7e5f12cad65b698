import { afterEach, expect, test, vi } from 'vitest'
import { watchEffect } from 'vue'
import { faults, make, Model, safely, Screen, type Fault } from '.'

const report = vi.spyOn(faults, 'report').mockImplementation(() => {})
afterEach(() => report.mockClear())
const reported = () => report.mock.calls.map(([{ cls, method }]: [Fault]) => `${cls}.${method}`)

class Filter extends Model {
  text = ''
  constructor(readonly page: Orders) {
    super()
  }
  clear() {
    this.text = ''
  }
}

class Orders extends Screen<{ tab?: string }> {
  tab = this.params.tab ?? 'normal'
  readonly filter = new Filter(this)
  count = 0

  load = async () => {
    await Promise.resolve()
    this.count = 3
  }
  break() {
    throw new Error('broken')
  }
  async breakLater() {
    await Promise.resolve()
    this.break()
    throw new Error('broken too')
  }
  late() {
    this.after(0, () => (this.count = -1))
  }
}

test('a field that a late reply sets shows, also in a concern of its own', async () => {
  const page = make(Orders, { params: { tab: 'gtd' } })
  const seen: unknown[] = []
  watchEffect(() => seen.push([page.tab, page.count, page.filter.text]), { flush: 'sync' })
  await page.load()
  page.filter.page.filter.text = 'REL'
  page.filter.clear()
  expect(seen).toEqual([
    ['gtd', 0, ''],
    ['gtd', 3, ''],
    ['gtd', 3, 'REL'],
    ['gtd', 3, ''],
  ])
})

test('a method that fails rejects nobody and is reported by name', async () => {
  const page = make(Orders)
  expect(page.break()).toBeUndefined()
  await expect(page.breakLater()).resolves.toBeUndefined()
  expect(reported()).toEqual(['Orders.break', 'Orders.break', 'Orders.breakLater'])
})

test('safely answers the neutral value, now or later', async () => {
  const fail = () => {
    throw new Error('broken')
  }
  expect(safely('clsExchManager', 'getOrderType', 0, fail)).toBe(0)
  await expect(safely('clsExchManager', 'load', [], async () => fail())).resolves.toEqual([])
  expect(safely('clsExchManager', 'getOrderType', 0, () => 5)).toBe(5)
  expect(reported()).toEqual(['clsExchManager.getOrderType', 'clsExchManager.load'])
})

test('a late answer starts no timer in a screen that has been left', async () => {
  const page = make(Orders)
  page.lifespan.enter()
  page.lifespan.leave()
  page.late()
  await new Promise((resolve) => setTimeout(resolve, 5))
  expect(page.count).toBe(0)
  page.lifespan.enter()
  page.late()
  await new Promise((resolve) => setTimeout(resolve, 5))
  expect(page.count).toBe(-1)
})

test('a method handed on by itself still knows its screen', async () => {
  const page = make(Orders)
  const { breakLater } = page
  page.filter.text = 'x'
  const { clear } = page.filter
  clear()
  expect(page.filter.text).toBe('')
  await breakLater()
  expect(reported()).toEqual(['Orders.break', 'Orders.breakLater'])
})
