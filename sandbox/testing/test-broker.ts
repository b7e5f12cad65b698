import { afterAll, beforeAll } from 'vitest'
import { clock } from '../clock'
import { PracticePhone } from '../http/practice-phone'
import { startBroker } from '../main'

/** A broker that runs for the tests of one file. */
export function brokerForTests() {
  let broker: Awaited<ReturnType<typeof startBroker>>
  beforeAll(async () => {
    broker = await startBroker(0)
  }, 30_000)
  afterAll(async () => {
    await broker.stop()
    clock.reset()
  })
  const newPhone = () => new PracticePhone(`http://127.0.0.1:${broker.port}`)
  return {
    newPhone,
    /** Everything back to the beginning, on a trading day and early enough that none begins while a test runs. */
    async reset(to: object = { time: '2025-06-27 11:00' }) {
      const phone = newPhone()
      await phone.control('reset', to)
      return phone
    },
  }
}
