// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { convertXmlToJson } from './recommendation-xml'

test('every step is read, at any depth, with its derived fields', () => {
  const xml = `<Reco>
    <RecoChild sRecoId="1" SQPrice="105.5" SLPrice="" nBuySell="1" sSubTypes="Long Call - Square Off Partial" />
    <More><RecoChild sSubTypes="Exit short" /><RecoChild sSubTypes="Short Call" /><RecoChild /></More>
  </Reco>`
  expect(convertXmlToJson(xml)).toMatchObject([
    { sRecoId: '1', targetPrice: 105.5, SLprice: 'ND', buyExit: '1', showRecoText: true },
    { subTypes: 'Exit Sell', showRecoText: true },
    { subTypes: 'Sell Call', showRecoText: false },
    { subTypes: undefined, targetPrice: 'ND', showRecoText: false },
  ])
  expect([convertXmlToJson('no XML'), convertXmlToJson()]).toEqual([[], []])
})

test.each([
  ['2025-06-27 09:15:03', '2025-06-27 14:05:00'],
  ['2025-06-27 14:05:00', '2025-06-27 09:15:03'],
])('the steps of %s and %s keep their order', (first, second) => {
  const steps = [first, second].map((time, i) => `<RecoChild sRecoId="${i + 1}" dEnteredTime="${time}" />`)
  const read = convertXmlToJson(`<Reco>${steps.join('')}</Reco>`)
  expect(read.map(({ sRecoId }) => sRecoId).join('')).toBe('12')
})
