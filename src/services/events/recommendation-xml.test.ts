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

test('the steps keep their order when the oldest comes first', () => {
  const times = ['2025-06-27 09:15:03', '2025-06-27 14:05:00']
  const steps = times.map((time) => `<RecoChild dEnteredTime="${time}" />`)
  expect(convertXmlToJson(`<Reco>${steps.join('')}</Reco>`)).toMatchObject(
    times.map((dEnteredTime) => ({ dEnteredTime })),
  )
})
