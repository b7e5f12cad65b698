import { clsConstants as c } from '@/core/constants'
import type { DepositoryAccount } from '@/core/records'
import { g } from '@/core/state'
import { toWhole } from '@/market/figures/numbers'
import {
  TransactionService,
  type ApiResponse,
  type EDISCartScrip,
  type EDISScrip,
  type EDISSummary,
} from '@/services'
import { productCode, type Sale } from './authorisation'

/** With neither, the screen lists all holdings. */
export interface EDISSummaryProps {
  /** The one sale that waits for the authorisation. */
  sale?: Sale
  /** The delivery sales of a cart. */
  cart?: readonly Sale[]
}

/** The scrip of one sale, or those of a cart. */
export type DPDetail = EDISScrip | EDISCartScrip[] | undefined

/** Whether the cash markets settle as one segment. */
const isInteroperable = () =>
  !!g.User.interopSettingDetails?.some(
    (row) =>
      Number(row.nInteropPreferredCCL) > -1 &&
      Number(row.nCombinedSegmentId) === c.C_V_COMBINED_CASH &&
      row.sSegment === c.C_S_CASH_TEXT,
  )

const cashMarkets = [
  { id: c.C_V_NSE_CASH, name: c.C_S_NSE_EXCHANGE_TEXT, segment: c.C_V_MAPPED_NSE_CASH },
  { id: c.C_V_BSE_CASH, name: c.C_S_BSE_EXCHANGE_TEXT, segment: c.C_V_MAPPED_BSE_CASH },
  { id: c.C_V_MSX_CASH, name: c.C_S_MSX_EXCHANGE_TEXT, segment: c.C_V_MAPPED_MSX_CASH },
]

/** The exchange that is named to the depository: the user's first cash market. Without one the name is empty. */
export const getDefaultExchange = () =>
  cashMarkets.find(({ id }) => g.ExchManager.loginAllowed.getItem(String(id)) === c.C_S_ON) ?? {
    name: '',
    segment: isInteroperable() ? c.C_V_COMBINED_CASH : '',
  }

const segmentOf = (sale?: Sale) =>
  isInteroperable() ? c.C_V_COMBINED_CASH : (sale?.scrip.scripDet.MapMktSegId ?? -1)

export function requestSummary(
  { sDepository: depository }: DepositoryAccount,
  { sale, cart }: EDISSummaryProps,
): Promise<ApiResponse<EDISSummary<DPDetail>>> {
  if (cart?.length)
    return TransactionService.getEDISMultiScripSummaryDetails({
      userCode: g.User.userCode,
      scripDetails: cart.map((one) => ({
        sellQty: one.quantity,
        mktSegID: segmentOf(one),
        token: one.scrip.scripDet.token,
        depository,
        summaryMktSegId: segmentOf(one),
        productType: productCode(one.productType),
      })),
    })
  return TransactionService.getEDISSummaryDetails(
    sale?.quantity ?? 0,
    segmentOf(sale),
    sale?.scrip.scripDet.token ?? -1,
    depository,
    sale ? segmentOf(sale) : -1,
    productCode(sale?.productType),
  )
}

/** Rejects on a refusal too. */
export async function requestRevokeSummary() {
  const segment = isInteroperable() ? c.C_S_COMBINED_CASH : -1
  const { status, data } = await TransactionService.getEDISRevokeSummary(segment, -1, '')
  if (status !== 'Success' || !data) throw new Error('The revocation summary was refused')
  return data
}

type Holding = { sISINCode: string; nSettlementType: EDISScrip['nSettlementType'] }

/** The scrips of a cart in the form of a reply, for replies that don't name them. */
export const scripsOfCart = (cart: readonly Sale[] = []): EDISCartScrip[] =>
  cart.map(({ scrip }) => ({ ISIN: scrip.ISIN.trim(), nSettlementType: '' }))

/** The scrips that a reply names, or those known already when it leaves one out. */
export const scripsNamed = (scrips: EDISCartScrip[], known: EDISCartScrip[]) =>
  scrips.length && scrips.every(({ ISIN }) => ISIN) ? scrips : known

/**
 * The holdings that a cart sells, in its order. A share that it sells twice is listed once. An entry without a
 * settlement type means the share's first holding.
 */
export function holdingsOfCart<Row extends Holding>(entries: EDISCartScrip[], table: Row[]) {
  const rows = entries.map(({ ISIN, nSettlementType }) =>
    table.find(
      (row) =>
        row.sISINCode === ISIN &&
        (nSettlementType === '' || toWhole(row.nSettlementType) === toWhole(nSettlementType)),
    ),
  )
  return [...new Set(rows)].filter((row) => row !== undefined)
}
