/*
 * Checks the content server against a running practice broker, through the same addresses that a
 * phone uses. One test plays the developers' calls in order, the other follows the links found in
 * the content. Both share one phone, made before the tests.
 */
import { beforeAll, expect, test } from 'vitest'
import type { PracticePhone } from '../http/practice-phone'
import { brokerForTests } from '../testing/test-broker'

const broker = brokerForTests()
let phone: PracticePhone

beforeAll(async () => {
  phone = await broker.reset({})
}, 30_000)

const file = async <T>(name: string) => (await (await fetch(`${phone.origin}/content/${name}`)).json()) as T

test('every call of the developers’ file works with the order that was placed before', async () => {
  await phone.signIn()
  interface ApiCall {
    name: string
    method: string
    url: string
    body: object
  }
  let orderId = ''
  for (const { name, method, url, body } of await file<ApiCall[]>('apicalls.json')) {
    // Puts the number of the order just placed over the last part of the path, here 0. DELETE
    // keeps the 0 and therefore expects a 404.
    const address = method === 'PUT' ? url.replace(/[^/]+$/, orderId) : url
    const reply = await phone.call(method, address, method === 'GET' ? undefined : body)
    // The name is compared along with the status so that a failure tells which call it was.
    expect([name, reply.status]).toEqual([name, method === 'DELETE' ? 404 : 200])
    expect(reply.body.status, name).not.toBe(method === 'DELETE' ? 'success' : 'error')
    if (name === 'Place Regular Order') ({ orderId } = reply.body.data as { orderId: string })
  }
})

test('every page and picture that the files and settings name is there', async () => {
  await phone.control('sections', { count: 2 })
  const texts = [
    await file<unknown[]>('1/v1/tabInfo.json'),
    await file<unknown[]>('1/v1/dynamicmenu.json'),
    await file<unknown>('1/v1/helpQuestion.json'),
    await phone.data('GET', 'nontransactional/v1/appsync/tenant?tenantId=1&appInfoAt=0'),
  ].map((content) => JSON.stringify(content).replaceAll('\\', ''))
  const addresses = new Set(
    texts.flatMap((text) => text.match(/http:\/\/[^"]+\/(pages|content)\/[^"?]+/g) ?? []),
  )
  // Without this, a pattern that matches nothing would let the test pass.
  expect(addresses.size).toBeGreaterThan(15)
  const missing = []
  for (const address of addresses)
    if (!address.endsWith('/') && (await fetch(address)).status !== 200) missing.push(address)
  expect(missing).toEqual([])
})
