import type { clsContractInfo, clsSecurityInfo } from '@/services/scrips/information'
import type { Labelled } from '../shared/labelled'

/** The exchange's parameters of a share. `GSMGrade` is its surveillance status. */
export const securityRows = (info: clsSecurityInfo, GSMGrade: string): Labelled[] => [
  ['Market Lot', info.MarketLot],
  ['Price Tick (Rs.)', info.PriceTick],
  ['Issued Capital', info.IssuedCapital],
  ['Face Value', info.FaceValue],
  ['Settlement Cycle', info.SettlementCycle],
  ['Qty Freeze', info.QtyFreeze],
  ['Margin %', info.Margin],
  ['Ex. Multiplier', info.Multiplier],
  ['Pre Open', info.PreOpen],
  ['Special Pre Open', info.SPOS],
  ['Call Auction', info.CallAuction],
  ['GSM Category', GSMGrade],
]

/** Those of a future or an option. Exchanges differ in what they set, so what is missing is left out. */
export const contractRows = (info: clsContractInfo): Labelled[] =>
  (
    [
      ['Underlying', info.ULAsset],
      ['Expiry', info.Maturity],
      ['Market Lot', info.MarketLot],
      ['Lot Unit', info.LotUnit],
      ['Price Tick (Rs.)', info.PriceTick],
      ['Price Quotation', info.PriceQuote],
      ['Ex. Multiplier', info.ExMultiplier],
      ['Max. Order Qty', info.MaxOrderQty],
      ['Max. Order Value', info.MaxOrderValue],
      ['Issue Date', info.IPDate],
      ['Ex Date', info.ExDate],
      ['Contract Start', info.ContractStartDate],
      ['Contract End', info.ContractEndDate],
      ['Tender Start', info.TenderStartDate],
      ['Tender End', info.TenderEndDate],
      ['Delivery Start', info.DelStartDate],
      ['Delivery End', info.DelEndDate],
      ['Margin %', info.Margin],
      ['Exposure Margin', info.ExMargin],
      ['Initial Long Margin', info.InLongMargin],
      ['Initial Short Margin', info.InShortMargin],
      ['Other Long Margin', info.OtLongMargin],
      ['Other Short Margin', info.OtShortMargin],
      ['Additional Long Margin', info.AddLongMargin],
      ['Additional Short Margin', info.AddShortMargin],
      ['Pre-expiry Margin', info.AddPreMargin],
      ['Special Long Margin', info.SPLGCMargin],
      ['Special Short Margin', info.SPSHCMargin],
      ['Applicable Long Margin', info.AppLongMargin],
      ['Applicable Short Margin', info.AppShortMargin],
    ] satisfies Labelled[]
  ).filter(([, value]) => value && value !== 'NA')
