import type { clsScripDetail } from '@/core/records'
import { Model } from '@/core/screen/model'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import type { Numeric } from '@/market/figures/numbers'
import { given } from '@/market/scrips/contract-parts'
import { shareSegments } from '@/market/segments/segments'
import type { ContractInfoResult, PreviousDayRow, SecurityInfoResult } from '../records'
import { nonTransactionService } from '../reference-data'

const text = (value: unknown) => String((value as Numeric | null | undefined) ?? '')

const previousDayOf = ([day]: PreviousDayRow[] = []) => ({
  PrevDayOpen: text(day?.PrevOpen),
  PrevDayHigh: text(day?.PrevHigh),
  PrevDayLow: text(day?.PrevLow),
  PrevDayClose: text(day?.PrevClose),
})

// prettier-ignore
const securityTexts = [
  'SecurityName', 'Token', 'Instrument', 'ISIN', 'MarketLot', 'PriceTick', 'IssuedCapital', 'FaceValue', 'QtyFreeze',
  'Margin', 'Multiplier', 'PreOpen', 'SPOS', 'CallAuction', 'StartDate', 'EndDate', 'ExDate', 'Purpose',
] as const

/** Without a result every text is empty. */
function securityFields(result?: SecurityInfoResult, segment = 0) {
  const [record] = result?.secInfo ?? []
  const shown = record && clsTradingMethod.getSecurityInfo(record, segment)
  const entries = securityTexts.map((name) => [name, text(shown?.[name])])
  const texts = Object.fromEntries(entries) as Record<(typeof securityTexts)[number], string>
  return {
    ...texts,
    ...(shown && { ISIN: texts.ISIN || 'NA', Purpose: texts.Purpose.trim() ? texts.Purpose : 'NA' }),
    isCAVisible: texts.CallAuction !== '',
    SettlementCycle: text(record?.sSettlementCycle),
    ...previousDayOf(result?.pivot),
  }
}

function contractFields(result?: ContractInfoResult, segment = 0) {
  const shown = clsTradingMethod.getContractInfo(result?.secInfo?.[0], result?.pivot?.[0], segment)
  const { OLongMargin, OShortMargin, sInstrumentName, ...others } = shown
  return {
    ...others,
    OtLongMargin: OLongMargin,
    OtShortMargin: OShortMargin,
    Instrument: sInstrumentName,
    AssetToken: text(result?.nAssetToken),
    ISIN: text(result?.sISINCode),
    ...previousDayOf(result?.highlowclose),
  }
}

/** Holds the details of one scrip at a time, as reactive texts. */
class InfoHolder extends Model {
  /** True once a reply has been applied. */
  isDataFetch = false
  /** True when no reply has come, which says nothing about the scrip. */
  hasFailed = false
  /** Called after a reply has been applied, never after a failure. */
  MCapCallBack: ((issuedCapital: string) => unknown) | undefined
  private requests = 0

  /** Empties the fields and fills them from the reply, unless another scrip was requested meanwhile. */
  protected async fill<Result extends SecurityInfoResult>(
    request: Promise<{ status?: unknown; result?: Result }>,
    fieldsOf: (result?: Result) => { IssuedCapital?: string; ISIN: string },
  ) {
    const turn = ++this.requests
    Object.assign(this, fieldsOf(), { isDataFetch: false, hasFailed: false })
    // The client has logged the failure.
    const reply = await request.catch(() => undefined)
    if (turn !== this.requests) return
    this.hasFailed = !reply
    if (!reply?.status || !reply.result?.secInfo?.length) return
    const fields = fieldsOf(reply.result)
    Object.assign(this, fields, { isDataFetch: true })
    this.MCapCallBack?.(fields.IssuedCapital ?? 'NA')
  }
}

/** A base class that has the fields which `fieldsOf` returns, so that they are listed only there. */
function holderWith<Fields extends object>(fieldsOf: () => Fields) {
  class Holder extends InfoHolder {
    constructor() {
      super()
      Object.assign(this, fieldsOf())
    }
  }
  return Holder as new () => InfoHolder & Fields
}

/** The details of a share. */
export class clsSecurityInfo extends holderWith(securityFields) {
  mktSegId: Numeric = ''

  /** Resolves when the request is over; `isDataFetch` tells how it went. */
  displayDetails(mappedSegment: number, token: Numeric) {
    this.mktSegId = mappedSegment
    const request = { mktSegmentId: mappedSegment, token, siTemplateId: g.User.SITemplateId }
    const segment = clsTradingMethod.GetMarketSegmentID(mappedSegment)
    return this.fill(nonTransactionService.getSecurityInfo(request), (result) => {
      const fields = securityFields(result, segment)
      return { ...fields, Token: fields.Token || text(token) }
    })
  }
}

/** The details of a future or an option. */
export class clsContractInfo extends holderWith(contractFields) {
  scripInfo: clsScripDetail | undefined
  ScripSymbol = ''
  Token: Numeric = ''
  marketSegId: Numeric = ''
  mapmarketSegId: Numeric = ''

  /** Resolves when the request is over; `isDataFetch` tells how it went. */
  displayDetails(scrip: clsScripDetail) {
    const { MktSegId, MapMktSegId, token } = scrip.scripDet
    this.scripInfo = scrip
    this.ScripSymbol = scrip.MWSecurityDesc
    this.Token = token
    this.marketSegId = MktSegId
    this.mapmarketSegId = MapMktSegId
    const strike = given(scrip.StrikePrice)
    const request = nonTransactionService.getContractInfo({
      mktSegmentId: MapMktSegId,
      token,
      symbol: scrip.symbol,
      instName: scrip.InstrumentName,
      strkPrice: Number(strike) ? Math.round(Number(strike) * Number(scrip.DecimalLocator)) : '-1',
      optType: given(scrip.OptionType),
      expDate: scrip.expiryInMilliSec,
      siTemplateId: g.User.SITemplateId,
    })
    return this.fill(request, (result) => contractFields(result, MktSegId))
  }
}

export const isCashScrip = ({ scripDet }: clsScripDetail) => shareSegments.includes(scripDet.MktSegId)

/** Requests the kind of details that suits the scrip. Resolves with undefined after a failure. */
export async function fetchScripInformation(scrip: clsScripDetail) {
  const holder = isCashScrip(scrip) ? new clsSecurityInfo() : new clsContractInfo()
  if (holder instanceof clsContractInfo) await holder.displayDetails(scrip)
  else await holder.displayDetails(scrip.scripDet.MapMktSegId, scrip.scripDet.token)
  return holder.isDataFetch ? holder : undefined
}
