// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { make } from '../screen'
import { DetailsSheet } from './details-sheet'

class Note extends DetailsSheet<object, { messageEvent: [] }> {
  protected report() {
    this.emit('messageEvent')
  }
}

test('a sheet that was closing while another screen opened tells its host on the return', () => {
  vi.useFakeTimers()
  const emit = vi.fn()
  const sheet = make(Note, { emit })
  sheet.lifespan.enter()
  sheet.closePopUp()
  sheet.onWillLeave()
  sheet.lifespan.leave()
  sheet.onDismissed()
  vi.runAllTimers()
  expect(emit).not.toHaveBeenCalled()

  sheet.lifespan.enter()
  sheet.onWillEnter()
  vi.runAllTimers()
  expect([emit.mock.calls, sheet.isShown]).toEqual([[['messageEvent']], false])
  vi.useRealTimers()
})
