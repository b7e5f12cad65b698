// The authorisation of one scrip directly on the depository's page, without the app's own screen.
import { clsConstants as c } from '@/core/constants'
import { AlertService, toastservice } from '@/core/dialogs'
import type { DepositoryAccount } from '@/core/records'
import { g } from '@/core/state'
import { toWhole, type Numeric } from '@/market/figures/numbers'
import { generateEDISUrl } from '@/market/links/depository-links'
import { TransactionService, type EDISScrip, type EDISSummary } from '@/services'
import { openAndPoll, openTabAndWait } from '../public/outside-page'
import {
  goOn,
  isMultiIsinNsdl,
  productCode,
  readSummary,
  recordFor,
  stop,
  timeToRead,
  type DepositoryCheck,
  type Sale,
} from './authorisation'
import { isOrderRow, rowsToAuthorise } from './holding-rows'

/** How long the in-app browser takes to slide away, in milliseconds. */
const timeToClose = 500

interface EDISPageResult {
  Status?: string
  status?: string
  RefNum?: Numeric
  BlkQty?: Numeric
}

/** Asks the gateway what the sale needs, then the depository. `freeQty` is authorised when the gateway names no quantity. */
export async function authoriseOneScrip(account: DepositoryAccount, sale: Sale, freeQty?: number) {
  const { MapMktSegId: segment, token } = sale.scrip.scripDet
  const reply = await TransactionService.getEDISSummaryDetails(
    sale.quantity,
    segment,
    token,
    account.sDepository,
    segment,
    productCode(sale.productType),
  ).catch(() => undefined)
  const found = reply && readSummary(reply, sale.scrip.ExchangeName)
  // An outage of the summary must not block a sale: the gateway still checks the order itself.
  if (!found || found.state === 'covered' || found.state === 'unclear') return goOn
  if (found.state === 'refused') {
    await AlertService.showAlertCallbackWithSingleButton(found.reason)
    return stop
  }
  const own = scripOf(sale)
  const told = found.summary.DPDetail ?? own
  // What the gateway leaves out is taken from the sale. Otherwise the depository's page would be asked for no share.
  const wanted = {
    ...told,
    ISIN: told.ISIN || own.ISIN,
    SecurityDescription: told.SecurityDescription || own.SecurityDescription,
    nSettlementType: told.nSettlementType || own.nSettlementType,
  }
  const QuantityToHold =
    wanted.QuantityToHold === undefined || wanted.QuantityToHold === -1
      ? Math.min(freeQty || sale.quantity, stillToAuthorise(found.summary, wanted.ISIN, sale))
      : wanted.QuantityToHold
  return askInApp({ ...account, ...wanted, QuantityToHold }, sale, false)
}

/** The depository refuses a request for more than this, as after an earlier authorisation. Unlimited when unknown. */
function stillToAuthorise({ DPQtyTable, EDISCDSLValidation }: EDISSummary, isin: string, { quantity }: Sale) {
  const order = { isin, quantity, quantityToHold: quantity }
  const rows = rowsToAuthorise(DPQtyTable, EDISCDSLValidation[0], { order }).filter(isOrderRow)
  return rows.reduce((sum, row) => sum + row.offeredQty, 0) || Infinity
}

/** For a depository that takes one scrip per request: a page for each share that the sales need, until one is refused. */
export async function authoriseInTurn(account: DepositoryAccount, sales: readonly Sale[]) {
  const shares = new Map<string, Sale>()
  for (const sale of sales) {
    const { ISIN, scripDet } = sale.scrip
    const key = ISIN.trim() || `${scripDet.MktSegId} ${scripDet.token}`
    shares.set(key, { ...sale, quantity: sale.quantity + (shares.get(key)?.quantity ?? 0) })
  }
  let isPageOpen = false
  for (const sale of shares.values()) {
    // A phone has one in-app browser: closing the last page would close the next one too.
    if (isPageOpen) await new Promise((resolve) => setTimeout(resolve, timeToRead + timeToClose))
    const check = await authoriseOneScrip(account, sale)
    if (!check.goOn) return stop
    isPageOpen = !!check.record
  }
  return goOn
}

/** An after-market sale is authorised for its own quantity, without a summary. */
export async function authoriseAfterMarket(account: DepositoryAccount, sale: Sale, freeQty = 0) {
  const request = { ...account, ...scripOf(sale) }
  const check = await (isMultiIsinNsdl(account) ? askInTab(request, sale) : askInApp(request, sale, true))
  if (check.goOn && check.record) check.record.nTotalAvailableQty = freeQty
  return check
}

const scripOf = ({ scrip, quantity }: Sale): EDISScrip => ({
  ISIN: scrip.ISIN.trim(),
  QuantityToHold: quantity,
  SecurityDescription: scrip.SecurityDesc,
  nSettlementType: 1,
})

/** The link gets no holdings, so that it lists only the scrip of `request`. */
const linkFor = (request: DepositoryAccount, { scrip, productType }: Sale, isAMO: boolean) =>
  generateEDISUrl(
    request,
    scrip.ExchangeName,
    'Equity',
    scrip.scripDet.MapMktSegId,
    [],
    productType,
    isAMO,
    request.nSettlementType,
  )

async function askInApp(request: DepositoryAccount, sale: Sale, isAMO: boolean): Promise<DepositoryCheck> {
  const page = await openAndPoll(linkFor(request, sale, isAMO), c.C_S_EDIS_THIRD_PARTY_RESPONSE_KEY, {
    closeAfter: timeToRead,
  })
  if (page.state !== 'value') return stop
  const { Status = '', status = '', RefNum, BlkQty } = JSON.parse(page.value) as EDISPageResult
  if (['Success', 'OK'].includes(Status) || ['OK', 'true', 'success'].includes(status))
    return authorised(request, sale, String(RefNum ?? ''), Status || status, toWhole(BlkQty) || 0)
  // It ends by itself, or it would cover the result of a second, successful attempt.
  toastservice.showWithButton(
    'No response receive for NSDL validation.',
    undefined,
    undefined,
    toastservice.toastServiceTimer,
  )
  return stop
}

async function askInTab(request: DepositoryAccount, sale: Sale): Promise<DepositoryCheck> {
  const link = linkFor(request, sale, true)
  const requestId = g.User.EDISReqId
  if (!requestId || !(await openTabAndWait(link))) return stop
  const { status, data } = await TransactionService.getEDISResponse(requestId)
  const isSuccess = [status, data?.sStatus].every((text) => String(text).toUpperCase() === 'SUCCESS')
  return isSuccess ? authorised(request, sale, requestId, 'Success', 0) : stop
}

const authorised = (
  request: DepositoryAccount,
  { scrip }: Sale,
  eDISReqId: string,
  status: string,
  nTotalAvailableQty: number,
): DepositoryCheck => ({
  goOn: true,
  record: {
    ...recordFor(request, scrip),
    eDISReqId,
    status,
    nTotalAvailableQty,
    nApprovedFreeQty: toWhole(request.QuantityToHold) || 0,
  },
})
