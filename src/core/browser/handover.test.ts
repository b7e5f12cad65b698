// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { handover } from './handover'
import { ParamService } from './param-service'

const moves = vi.hoisted(() => ({ go: vi.fn(), root: vi.fn(), replace: vi.fn() }))
vi.mock('@/ui/stack', () => moves)

const signin = handover<'signin', { userId: string }>('signin')
const help = handover<'needhelp', number>('needhelp')

test.each(['go', 'root', 'replace'] as const)('%s opens the screen, which gets the record once', (move) => {
  const record = { userId: 'A1' }
  signin[move](record, { canReturn: true })
  expect(moves[move]).toHaveBeenCalledExactlyOnceWith('signin', { canReturn: true })
  expect(signin.take()).toBe(record)
  expect([signin.take(), ParamService.myParam]).toEqual([undefined, undefined])
})

test("a screen neither reads nor removes another screen's record", () => {
  signin.put({ userId: 'A1' })
  help.put(0)
  expect([signin.take(), help.take()]).toEqual([undefined, 0])
})
