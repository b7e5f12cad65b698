// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { AddendumAndNoticePage, type AddendumNoticeRow } from './addendum-and-notice.page'

/**
 * Hoisted because the `vi.mock` factories run before the ordinary constants of this module exist.
 */
const mocks = vi.hoisted(() => ({
  send: vi.fn(),
  logOff: vi.fn(),
  land: vi.fn(),
  confirm: vi.fn(),
}))
vi.mock('@/services/reference-data', () => ({
  nonTransactionService: { updateAddendumAndNotice: mocks.send },
}))
vi.mock('@/shell/public/login/log-off', () => ({ logOff: mocks.logOff }))
vi.mock('@/shell/public/user/landing-page', () => ({ navigatetoLandingPage: mocks.land }))
vi.mock('@/core/dialogs', () => ({
  AlertService: { showAlertWithCallbackCancelFirst: mocks.confirm },
  toastservice: {},
}))
vi.mock('@/core/log', () => ({ AnalyticsService: { setVisitedScreen: vi.fn() }, logError: vi.fn() }))

/** The gateway may send numbers as texts. */
const notice = (notice_id: number, more: object = {}) =>
  ({
    notice_id,
    ActionBtns: '2',
    show_checkbox: '0',
    action_on_reject: '0',
    ...more,
  }) as Partial<object> as AddendumNoticeRow

/**
 * The list has to be in `g` before the page is made, because a field of the page picks it up at
 * that moment. Both then hold the same array, so `left` sees what the page removes.
 */
function show(...notices: AddendumNoticeRow[]) {
  g.addendumAndNotices = notices
  return make(AddendumAndNoticePage)
}
const left = () => g.addendumAndNotices.map(({ notice_id }) => notice_id)
const shown = (page: AddendumAndNoticePage) => page.selectedAddendumAndNotice.notice_id

beforeEach(() => {
  vi.useFakeTimers()
  // The reset also drops what the mocks return, so the reply of `send` has to be set after it.
  vi.resetAllMocks()
  mocks.send.mockResolvedValue({})
})

// Accepting 2 at index 1 moves 3 into its place. Rejecting 3 removes the last entry, so the index
// falls back to 0, where 1 is left.
test('each answer gives its place to a neighbour, also when it cannot be sent; the last one opens the app', () => {
  mocks.send.mockRejectedValue(new Error('offline'))
  const page = show(notice(1), notice(2), notice(3))
  page.onSlide(1)
  // Sliding starts a pause of 500 ms in which answers are ignored; 600 ms outlast it.
  vi.advanceTimersByTime(600)
  void page.acceptNotice()
  expect([shown(page), left()]).toEqual([3, [1, 3]])
  vi.advanceTimersByTime(600)
  void page.rejectNotice()
  expect([shown(page), left()]).toEqual([1, [1]])
  expect(mocks.land).not.toHaveBeenCalled()
  vi.advanceTimersByTime(600)
  void page.acceptNotice()
  expect(mocks.land).toHaveBeenCalledOnce()
  expect(mocks.send.mock.calls).toEqual([
    [2, 'ACCEPT'],
    [3, 'REJECT'],
    [1, 'ACCEPT'],
  ])
})

test('a double tap does not accept the next notice unread', () => {
  const page = show(notice(1), notice(2))
  void page.acceptNotice()
  // The fake clock has not moved, so this tap falls into the pause and notice 2 stays.
  void page.acceptNotice()
  expect(left()).toEqual([2])
})

test('a tick counts for its own notice only, and stays with it', () => {
  const page = show(notice(1, { show_checkbox: '1' }), notice(2, { show_checkbox: '1' }))
  void page.acceptNotice()
  expect(left()).toEqual([1, 2])
  page.noticeCheckboxClick(true)
  // The tick is stored on the notice and not on the page, so sliding back finds it again.
  // `mayAccept` does not depend on the pause, so no time has to pass here.
  page.onSlide(1)
  expect(page.mayAccept).toBe(false)
  page.onSlide(-1)
  expect(page.mayAccept).toBe(true)
})

test('a notice without answers can be passed', () => {
  const page = show(notice(1, { ActionBtns: '0' }))
  void page.passNotice()
  expect(mocks.land).toHaveBeenCalledOnce()
  expect(mocks.send).not.toHaveBeenCalled()
})

test('a rejection that ends the session is confirmed, and sent before the log-off', async () => {
  const page = show(notice(1, { action_on_reject: '1' }))
  mocks.confirm.mockResolvedValueOnce(false)
  await page.rejectNotice()
  expect([left(), mocks.send.mock.calls.length]).toEqual([[1], 0])

  // Holds the reply back until `arrive` is called. After 1000 ms, well within the 4000 that the
  // page waits at most, the log-off must still not have happened.
  let arrive = () => {}
  mocks.send.mockReturnValue(new Promise<void>((resolve) => (arrive = resolve)))
  mocks.confirm.mockResolvedValueOnce(true)
  const done = page.rejectNotice()
  await vi.advanceTimersByTimeAsync(1000)
  expect(mocks.logOff).not.toHaveBeenCalled()
  arrive()
  await done
  expect(mocks.logOff).toHaveBeenCalledOnce()
})
