// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { CommonMethods } from '@/core/common'
import { g } from '@/core/state'
import { openLink } from './deep-links'

const showAtBottom = vi.hoisted(() => vi.fn())
vi.mock('@/core/dialogs', () => ({ toastservice: { showAtBottom } }))
const go = vi.hoisted(() => vi.fn())
// Keeps the real stack and replaces `go` alone, so that no screen is opened.
vi.mock('@/ui/stack', async (original) => ({ ...(await original<object>()), go }))

const profile = { nWatchListId: 7, sRedirectUrl: 'create-watch-list-global' }

function sharedLink() {
  // Encoding escapes "&" and "#", either of which would otherwise end the value early when
  // `openLink` looks for it.
  const data = encodeURIComponent(CommonMethods.TripleDESEncrypt(JSON.stringify({ data: profile })))
  return `https://broker.example/?data=${data}`
}

// In the first case `metadata=y` must not count as `data`, which the word boundary in the pattern
// ensures. With two values the last one wins, so the `x` put in front is passed over. The cut at
// 40 characters keeps 11 of the value, and the `%2` after them makes `decodeURIComponent` throw,
// which `readLink` turns into undefined and `openLink` into a toast.
test.each<[string, (link: string) => string, 'opens' | 'reports' | 'is ignored']>([
  ['with more parameters', (link) => `${link}&utm_source=x&metadata=y`, 'opens'],
  ['with a fragment', (link) => `${link}#x`, 'opens'],
  ['with two values', (link) => link.replace('?', '?data=x&'), 'opens'],
  ['that is cut short', (link) => link.slice(0, -20), 'reports'],
  ['that is cut inside an escape', (link) => `${link.slice(0, 40)}%2`, 'reports'],
  ['without data', () => 'https://broker.example/', 'is ignored'],
])('a link %s', async (_, change, outcome) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  g.dConfigMaster.Add('APP_TRIPLEDES_KEY', 'key')
  // `g` is shared by the cases, so a profile left by an earlier one would hide a link that was not
  // read.
  g.deepLinkWatchListObj = undefined as typeof g.deepLinkWatchListObj
  showAtBottom.mockClear()
  await openLink(change(sharedLink()))
  expect(g.deepLinkWatchListObj?.profile).toEqual(outcome === 'opens' ? profile : undefined)
  expect(showAtBottom).toHaveBeenCalledTimes(outcome === 'reports' ? 1 : 0)
})

test('on the login screen, a link waits even if a guest has come there', async () => {
  g.dConfigMaster.Add('APP_TRIPLEDES_KEY', 'key')
  Object.assign(g.User, { isGuestUser: true, sessionId: 'token' })
  await openLink(sharedLink())
  expect(go).toHaveBeenCalledOnce()
  // The guest flag stays set. Only the session is gone, so the link is kept and the count of `go`
  // remains at one.
  g.User.sessionId = ''
  await openLink(sharedLink())
  expect(go).toHaveBeenCalledOnce()
})
