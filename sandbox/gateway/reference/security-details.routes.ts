/*
 * Describes one instrument at a time: the details of a security, the terms of a contract, the bare
 * row or the margin for one lot. Every route finds its instrument by segment mask and token. The
 * POST routes pass it through known before reading from it, while the GET routes answer with an
 * empty list when there is none. Most figures are derived on request from prices, the clock and
 * the firm's planned events, and nothing is stored here.
 */
import { C_S_NCDEX_EXCHANGE_TEXT } from '@/core/constants/market/exchange-names'
import { clock, DAY, momentOfSeconds, secondsSince1980 } from '../../clock'
import { actionsOf } from '../../corporate/actions'
import { faceValueOf } from '../../corporate/figures'
import { firmOf } from '../../corporate/firms'
import { isCountedInLots, multiplierOf, priceText } from '../../exchange/contract-value'
import { marginFor } from '../../exchange/funds'
import type { Instrument } from '../../market/instrument'
import { instruments } from '../../market/instruments'
import { prices } from '../../market/prices'
import { segments } from '../../market/segments'
import { yesterday } from '../../market/yesterday'
import { fieldsOf } from '../gateway'
import { byMask, known, reference, result } from './reference'

/** Yesterday's prices, from which others work out today's turning points; none of what hasn't been traded yet. */
function pivot(instrument: Instrument) {
  if (!prices.published(instrument).last) return []
  const day = yesterday(instrument)
  // The default of 0 covers a missing day, so open, high and low still come out as text. The close
  // does not depend on that day, as it is read from prices.
  const text = (price = 0) => priceText(instrument, price)
  return [
    {
      PrevOpen: text(day?.open),
      PrevHigh: text(day?.high),
      PrevLow: text(day?.low),
      PrevClose: text(prices.close(instrument)),
    },
  ]
}

function securityInfo(instrument: Instrument) {
  // Not every instrument has a firm. Without one the face value falls back to 10, sent as 1000,
  // and the meeting's dates and remark stay empty.
  const firm = firmOf(instrument)
  const meeting =
    firm && actionsOf(firm, clock.now(), clock.now() + 365 * DAY).find(({ kind }) => kind === 'AGM')
  // 0 stands for "no date" in the reply, so a missing moment must not reach the conversion.
  const seconds = (moment?: number) => (moment ? secondsSince1980(moment) : 0)
  // The three dates hang on the annual meeting, if one falls within the next 365 days. For a
  // meeting on the 20th the books are closed from the 14th to the 20th, and the ex-date is the
  // 13th.
  return {
    sSecurityDesc: instrument.sSecurityDesc,
    nToken: instrument.nToken,
    nInstrumentType: instrument.sInstrumentName,
    sISINCode: instrument.sISINCode,
    nRegularLot: instrument.nRegularLot,
    nPriceTick: instrument.nPriceTick,
    nIssuedCapital: instrument.nIssuedCapital,
    nFaceValue: (firm ? faceValueOf(firm) : 10) * 100,
    nFreezePercent: 2000,
    nMarginMultiplier: 2000,
    nIntrinsicValue: 1,
    nNormal_SecurityStatus: 1,
    nIssueRate: 0,
    sData: '',
    SPOS: '0',
    SPOSTYPE: '0',
    nPriceQuotFactor: '1',
    nBookClosureStartDate: seconds(meeting && meeting.at - 6 * DAY),
    nBookClosureEndDate: seconds(meeting?.at),
    nExDate: seconds(meeting && meeting.at - 7 * DAY),
    sRemarks: meeting?.text ?? '',
    sSettlementCycle: 'T+1',
  }
}

function contractInfo(contract: Instrument) {
  // The expiry counts seconds while DAY counts milliseconds, so it is turned into a moment before
  // the 90 days are taken off, and turned back for the reply.
  const listed = momentOfSeconds(contract.nExpiryDate) - 90 * DAY
  const goods = [segments.mcx.id, segments.ncdex.id].includes(contract.nSegmentId)
  // Only contracts on the two commodity exchanges are delivered. For the others this is 0, and the
  // "delivery &&" below keeps the tender and delivery dates at 0 instead of shifting them to a few
  // days around it. DAY is divided by 1000 there because these fields count seconds.
  const delivery = goods ? contract.nExpiryDate : 0
  // The description holds two parts split by "--", and the second is used here: "A--B" gives "B".
  // A description without the mark falls back to the symbol.
  return {
    sSecurityDesc: contract.sDerivitiveDesc.split('--')[1] ?? contract.sSymbol,
    sInstrumentName: contract.sInstrumentName,
    sUnderlyingAsset: contract.sSymbol,
    nRegularLot: contract.nRegularLot,
    sQtyUnit: contract.sQtyUnit,
    nPriceTick: contract.nPriceTick,
    sPriceQuotation: `1 ${contract.sQtyUnit || 'unit'}`,
    nIntrinsicValue: multiplierOf(contract),
    nMaxSingleTransactionQty: contract.nMaxSingleTransactionQty,
    nMaxSingleTransactionValue: Math.round(contract.nMaxSingleTransactionQty * prices.last(contract)),
    sSettlementType: goods ? 'Delivery' : 'Cash',
    nIssueStartDate: secondsSince1980(listed),
    nExpiryDate: contract.nExpiryDate,
    nExDate: 0,
    nContractStartDate: secondsSince1980(listed),
    nContractEndDate: contract.nExpiryDate,
    nTenderStartDate: delivery && delivery - (4 * DAY) / 1000,
    nTenderEndDate: delivery,
    nDeliveryStartDate: delivery,
    nDeliveryEndDate: delivery && delivery + (2 * DAY) / 1000,
    nNearMonthId: '',
    nFarMonthId: '',
    nMarginMultiplier: 1500,
    nExposureMargin: 300,
    nInitialLongMargin: 1200,
    nInitialShortMargin: 1200,
    nOtherLongMargin: 0,
    nOtherShortMargin: 0,
    nAdditionalLongMargin: 0,
    nAdditionalShortMargin: 0,
    nAdditionalPreExpiryMargin: 0,
    nSpecialLongCashMargin: 0,
    nSpecialShortCashMargin: 0,
    nApplicableLongMargin: 1500,
    nApplicableShortMargin: 1500,
  }
}

/** Four fifths of what is asked for is there for the usual risk, the rest for the unusual one. */
function span(contract: Instrument) {
  // The quantity that makes up one lot, in the unit in which this contract's orders are counted: 1
  // where orders count lots, otherwise the lot size.
  const lots = isCountedInLots(contract) ? 1 : contract.nRegularLot
  const price = prices.last(contract)
  // Both sides are worked out separately, since buying and selling need not ask for the same
  // margin, for example with options.
  const total = (side: 'BUY' | 'SELL') => marginFor(contract, 'CARRYFORWARD', side, lots, price)
  const [long, short] = [total('BUY'), total('SELL')]
  // The names of the fields differ by exchange: NCDEX has a figure for each side, the others a
  // single one taken from the selling side. Of a selling margin of 1000, 800 is shown as initial
  // and 200 as exposure.
  const exposure =
    contract.nSegmentId === segments.ncdex.id
      ? { 'Exposure/ Special Margin Long': long / 5, 'Exposure/ Special Margin Short': short / 5 }
      : { 'Exposure Margin': short / 5 }
  // Where the exchange asks for more than usual, it says so beside the usual figure.
  const special =
    contract.nSegmentId === segments.mcx.id
      ? { 'Special Long Margin': long / 5, 'Special Short Margin': short / 5 }
      : {}
  // CVF depends on how orders are counted. With a multiplier of 5 and a lot size of 50 it is 5 *
  // 50 / 50 = 5 when they count units, and 5 * 1 / 50 = 0.1 when they count lots.
  return {
    'Instrument Type': contract.sInstrumentName,
    'Market Segment':
      contract.nSegmentId === segments.ncdex.id ? C_S_NCDEX_EXCHANGE_TEXT : contract.sExchange,
    'Initial Margin Long': (long * 4) / 5,
    'Initial Margin Short': (short * 4) / 5,
    ...exposure,
    ...special,
    'Total Margin Long': long,
    'Total Margin Short': short,
    CVF: (multiplierOf(contract) * lots) / contract.nRegularLot,
    'Lot Size': contract.nRegularLot,
  }
}

const asked = (body: unknown) => {
  const { mktSegmentId, token } = fieldsOf(body)
  return known(byMask(mktSegmentId, token))
}

export const routes = [
  reference('POST', 'v1/getSecurityInfo', ({ body }) => {
    const instrument = asked(body)
    return result({ secInfo: [securityInfo(instrument)], pivot: pivot(instrument) })
  }),
  reference('POST', 'v1/getContractInfo', ({ body }) => {
    const contract = asked(body)
    return result({
      secInfo: [contractInfo(contract)],
      pivot: pivot(contract),
      highlowclose: pivot(contract),
      nAssetToken: contract.nAssetToken,
      sISINCode: instruments.underlying(contract)?.sISINCode ?? '',
    })
  }),
  reference('GET', 'v1/getScrip/:mask/:token/:template', ({ params }) => {
    const instrument = byMask(params.mask, params.token)
    return result(instrument ? [instrument] : [])
  }),
  reference('GET', 'v1/getSpanMargin/:mask/:token', ({ params }) => {
    // Only what expires has a margin of this kind, so a share, like an unknown token, gets an
    // empty list.
    const contract = byMask(params.mask, params.token)
    return result(contract?.nExpiryDate ? [span(contract)] : [])
  }),
]
