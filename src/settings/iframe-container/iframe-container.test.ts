// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { make } from '@/core/screen'
import { IframeContainerPage } from './iframe-container.page'

const frameFor = (url?: string) => make(IframeContainerPage, { params: { url } }).menuUrl

test('an address arrives whole', () => {
  const url = 'https://broker.example/kyc?user=A%26B&step=2#top'
  expect(frameFor(url)).toBe(url)
})

// No address, no scheme, or a scheme that is not a web one. The script scheme has to be caught
// even behind a leading space, capitals and a line break.
test.each([
  undefined,
  '',
  '#',
  'broker.example/kyc',
  'javascript:alert(1)',
  ' Java\nScript:alert(1)',
  'data:text/html,x',
])('the frame stays empty for %j', (url) => expect(frameFor(url)).toBeUndefined())
