import { expect, test, vi } from 'vitest'
import { g } from '@/core/state'
import { http } from '@/platform/http'
import { FakeServer } from './fake-server'

interface Case {
  member: unknown
  run(): Promise<unknown>
  address: string
  body?: unknown
}

/** What is called with what, and which request must leave the phone. */
export const row = <Args extends unknown[]>(
  member: (...args: Args) => Promise<unknown>,
  args: NoInfer<Args>,
  address: string,
  body?: unknown,
): Case => {
  // Some calls write into the record that they are given.
  const run = () => member(...structuredClone(args))
  return { member, run, address, body }
}

/**
 * For tests: every call sends its request, and the same one when payloads are encrypted; a failure is rejected and
 * logged under the call's own name, but for `unlogged` ones.
 */
export function checkCalls(service: string, members: object, cases: Case[], unlogged: unknown[] = []) {
  const nameOf = (call: unknown) => Object.entries(members).find(([, member]) => member === call)?.[0]
  const named = cases.map((call) => ({ ...call, name: nameOf(call.member) }))

  test.each(named)(`${service}.$name`, async ({ name, member, run, address, body }) => {
    const server = new FakeServer()
    vi.spyOn(http, 'request').mockImplementation(server.request)
    const logged = vi.spyOn(g.logManager, 'writeLog').mockReset()

    await run()
    g.encKeyServer = 'k'.repeat(64)
    await run()
    expect(server.asked).toEqual([address, address])
    expect(server.bodies).toEqual([body, body])
    expect(logged).not.toHaveBeenCalled()

    server.status = 400
    await expect(run()).rejects.toBeTruthy()
    expect(logged.mock.calls.map(([, , , payload]) => `${payload.file}.${payload.function}`)).toEqual(
      unlogged.includes(member) ? [] : [`${service}.${name}`],
    )
  })
}
