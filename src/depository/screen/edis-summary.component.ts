import { markRaw } from 'vue'
import { depositoryAccount } from '@/account/depository-account'
import { interopSettings } from '@/account/interoperability'
import { clsConstants as c } from '@/core/constants'
import { AlertService, toastservice } from '@/core/dialogs'
import type { DepositoryAccount } from '@/core/records'
import { Widget } from '@/core/screen'
import { g } from '@/core/state'
import { toWhole } from '@/market/figures/numbers'
import { generateEDISRevokeUrl, generateEDISUrl } from '@/market/links/depository-links'
import { copyText } from '@/platform/clipboard'
import type { DPQtyRow, EDISCartScrip, EDISRevokeSummary, EDISSummary } from '@/services'
import { failed, loading, ready, type Fact, type Loaded } from '@/ui/components'
import { openAndPoll, openTabAndWait } from '../public/outside-page'
import {
  goOn,
  isMultiIsinNsdl,
  readSummary,
  recordFor,
  stop,
  takesSeveralScrips,
  timeToRead,
  type DepositoryCheck,
} from './authorisation'
import { HoldingList } from './holding-list'
import {
  isOrderRow,
  rowsToAuthorise,
  rowsToRevoke,
  validateAuthorisation,
  validateRevocation,
  type HoldingRow,
} from './holding-rows'
import { readPageResult, type PageResult } from './page-result'
import {
  getDefaultExchange,
  holdingsOfCart,
  requestRevokeSummary,
  requestSummary,
  scripsNamed,
  scripsOfCart,
  type DPDetail,
  type EDISSummaryProps,
} from './summary-requests'

export type EDISTab = 'Authenticate' | 'Revoke'
export interface EDISSummaryEvents {
  close: [result: DepositoryCheck]
}

const standardDisclaimer =
  'Revoke will not be allowed for any scrips which have Pending/Executed Delivery sell orders. Revoke request can be initiated only after 20 minutes of eDIS authentication.'

/** Authorises holdings for sale at the depository, or revokes that: for one sale, for a cart, or for all holdings. */
export class EDISSummaryComponent extends Widget<EDISSummaryProps, EDISSummaryEvents> {
  edisTab: EDISTab = 'Authenticate'
  readonly list = new HoldingList()
  content: Loaded<HoldingRow[]> = loading()
  /** From the tap on the button until the depository's page has a result or is closed. */
  submitIsInProgress = false
  /** Missing when the user has no account that can authorise several scrips. */
  private account?: DepositoryAccount
  private summary?: EDISSummary<DPDetail>
  private revokeSummary?: EDISRevokeSummary
  /** From the authorisation reply: the revocation reply need not name them. */
  private cartScrips: EDISCartScrip[] = []
  private selectedSettlement = 1
  private latestLoad = 0
  private readonly closing = markRaw(new AbortController())

  async onCreate() {
    const account = await depositoryAccount()
    if (this.closing.signal.aborted) return
    this.show([])
    if (!account) return toastservice.showAtBottom('DP details not available.')
    if (!takesSeveralScrips(account) || !account.sDPId || !account.nBeneficiaryAccountNumber) return
    this.account = account
    if (!getDefaultExchange().name) toastservice.showAtBottom('No EQ segment allowed.')
    return this.load()
  }

  onDestroy() {
    this.closing.abort()
  }

  get tabs() {
    const tabs: EDISTab[] = this.props.sale ? ['Authenticate'] : ['Authenticate', 'Revoke']
    return tabs.map((value) => ({ value, text: value }))
  }

  get isRevoking() {
    return this.edisTab === 'Revoke'
  }

  get dematAccNo() {
    return this.account ? `${this.account.sDPId}${this.account.nBeneficiaryAccountNumber}` : ''
  }

  /** NSDL revokes at any time and any part of an authorisation; CDSL only the whole of it. */
  private get NSDLRevokeFlag() {
    return !!this.account && isMultiIsinNsdl(this.account)
  }

  get revokeDisclaimer() {
    if (!this.isRevoking || this.NSDLRevokeFlag) return ''
    return g.dMsgMaster.getItem('APP_REVOKE_DISCLAIMER') || standardDisclaimer
  }

  private get limits() {
    return this.summary?.EDISCDSLValidation[0]
  }

  get figures(): Fact[] {
    if (this.isRevoking || !this.limits) return []
    const { UserTranCount, MaxTranCount, ValueUtilized, PerDayTransactionvalue } = this.limits
    return [
      { text: 'Request Count', value: `${UserTranCount ?? '–'}/${MaxTranCount ?? '–'}` },
      {
        text: 'Authorized/Available Amount',
        value: `${ValueUtilized ?? '–'}/${PerDayTransactionvalue ?? '–'}`,
      },
    ]
  }

  /** An account without a kept summary means that the gateway wanted nothing authorised. */
  get emptyView() {
    if (this.isRevoking) return { title: 'No scrips available for revoke .' }
    if (this.account && !this.summary) return { title: 'Nothing needs to be authorised' }
    return { title: "You don't seem to have any holdings", text: 'Start by Buying today.' }
  }

  canEdit(row: HoldingRow) {
    return row.isSelected && !this.submitIsInProgress && (!this.isRevoking || this.NSDLRevokeFlag)
  }

  async segmentChanged(tab?: EDISTab) {
    if (!tab || tab === this.edisTab || this.submitIsInProgress) return
    this.edisTab = tab
    await this.load()
  }

  /** Shows the current tab, from its kept reply if there is one. */
  async load() {
    const { account } = this
    if (!account) return
    const mine = ++this.latestLoad
    const isCurrent = () => mine === this.latestLoad && !this.closing.signal.aborted
    this.list.show([])
    this.content = loading()
    try {
      // The requests name the segment that these settings decide.
      await interopSettings()
      if (!isCurrent()) return
      if (this.isRevoking) {
        const summary = this.revokeSummary ?? (await requestRevokeSummary())
        if (isCurrent()) this.revokeSummaryDetails(summary)
      } else if (this.summary) {
        this.edisSummaryDetails(this.summary)
      } else {
        const reply = await requestSummary(account, this.props)
        if (!isCurrent()) return
        const found = readSummary(reply, this.props.sale?.scrip.ExchangeName ?? getDefaultExchange().name)
        if (found.state === 'needed') return this.edisSummaryDetails(found.summary)
        if (found.state === 'unclear')
          throw new Error('The reply does not say whether an authorisation is needed')
        // With no sale waiting the screen stays, because the user may have come to revoke.
        if (found.state === 'covered' && !this.props.sale && !this.props.cart) return this.show([])
        if (found.state === 'refused') await AlertService.showAlertCallbackWithSingleButton(found.reason)
        this.closePage(found.state === 'covered' ? goOn : stop)
      }
    } catch (error) {
      if (isCurrent()) this.content = failed<HoldingRow[]>('Your holdings could not be loaded.')()
      throw error
    }
  }

  private edisSummaryDetails(summary: EDISSummary<DPDetail>) {
    this.summary = summary
    const { DPDetail: detail, DPQtyTable } = summary
    if (Array.isArray(detail)) {
      this.cartScrips = scripsNamed(detail, scripsOfCart(this.props.cart))
      const holdings = holdingsOfCart(this.cartScrips, DPQtyTable)
      return this.show(rowsToAuthorise(holdings, this.limits, { isCart: true }))
    }
    this.selectedSettlement = toWhole(detail?.nSettlementType) || this.selectedSettlement
    const { sale } = this.props
    const { ISIN: isin, QuantityToHold: quantityToHold } = this.orderScrip
    const order = sale && { isin, quantityToHold, quantity: sale.quantity }
    this.show(rowsToAuthorise(DPQtyTable.filter(this.isOfSettlement), this.limits, { order }))
  }

  private revokeSummaryDetails(summary: EDISRevokeSummary) {
    this.revokeSummary = summary
    const { DPDetail: detail, DPQtyTable, edis_summary } = summary
    const isCart = !!this.props.cart
    const holdings = isCart
      ? holdingsOfCart(scripsNamed(detail, this.cartScrips), DPQtyTable)
      : edis_summary.filter(this.isOfSettlement)
    this.show(rowsToRevoke(holdings, { allowsAll: this.NSDLRevokeFlag, isCart }))
  }

  /** A holding without a settlement type shows too, but can't be chosen. */
  private isOfSettlement({ nSettlementType }: DPQtyRow) {
    return nSettlementType === '' || toWhole(nSettlementType) === this.selectedSettlement
  }

  private show(rows: HoldingRow[]) {
    this.list.show(rows)
    this.content = ready(rows)
  }

  /** The scrip of the one sale that waits, as the gateway names it; blank for a cart and for the page. */
  private get orderScrip() {
    const { sale } = this.props
    const detail = sale && !Array.isArray(this.summary?.DPDetail) ? this.summary?.DPDetail : undefined
    const toHold = detail?.QuantityToHold ?? -1
    return {
      ISIN: detail?.ISIN || sale?.scrip.ISIN.trim() || '',
      QuantityToHold: toHold === -1 ? (sale?.quantity ?? 0) : toHold,
      SecurityDescription: detail?.SecurityDescription || sale?.scrip.SecurityDesc || '',
    }
  }

  async submitRequest() {
    const rows = this.list.selected
    if (this.submitIsInProgress || !this.account || !rows.length) return
    const faults = this.isRevoking ? validateRevocation(rows) : validateAuthorisation(rows, this.limits)
    if (faults) return AlertService.showAlert(faults)

    const request = { ...this.account, ...this.orderScrip }
    this.submitIsInProgress = true
    const result = await this.openNSDLCDSLPage(request, rows).finally(() => (this.submitIsInProgress = false))
    if (this.closing.signal.aborted || !result) return
    if (result === 'unread') await this.refreshEDISRptData()
    else await this.processEDISResponse(result, request, rows)
  }

  /** Returns nothing when the page gave no result, and "unread" when only the gateway knows it. */
  private async openNSDLCDSLPage(request: DepositoryAccount, rows: HoldingRow[]) {
    const { name, segment } = getDefaultExchange()
    const scrips = rows.map((row) => ({ ...row, nEDISQty: toWhole(row.nEDISQty) }))
    const product = this.props.sale?.productType
    const link = this.isRevoking
      ? generateEDISRevokeUrl(request, scrips)
      : generateEDISUrl(request, name, 'Equity', segment, scrips, product, false, this.selectedSettlement)
    if (isMultiIsinNsdl(request)) return (await openTabAndWait(link)) ? 'unread' : undefined

    const page = await openAndPoll(link, c.C_S_EDIS_THIRD_PARTY_RESPONSE_KEY, {
      signal: this.closing.signal,
      closeAfter: (value) => (readPageResult(value).state === 'done' ? 0 : timeToRead),
    })
    return page.state === 'value' ? readPageResult(page.value) : undefined
  }

  private async processEDISResponse(result: PageResult, request: DepositoryAccount, rows: HoldingRow[]) {
    if (result.state === 'refused') return
    if (result.state !== 'done') {
      toastservice.showAtBottom("The depository's response could not be read.")
      return this.refreshEDISRptData()
    }
    const grantOf = (row: HoldingRow) => result.granted.find(({ ISIN }) => ISIN === row.sISINCode)
    const { sale } = this.props
    const orderRow = rows.find(isOrderRow)
    const grant = orderRow && grantOf(orderRow)
    if (sale && grant) {
      const record = {
        ...recordFor(request, sale.scrip),
        eDISReqId: String(grant.RefNo ?? ''),
        nApprovedFreeQty: toWhole(grant.Qty) || 0,
        nTotalAvailableQty: orderRow.TotalFreeQty,
        status: 'Success',
      }
      return this.closePage({ goOn: true, record })
    }
    const refused = rows.filter((row) => !grantOf(row)).map((row) => row.sSecurityDesc)
    const action = this.isRevoking ? 'revoke' : 'authorise'
    if (refused.length) void AlertService.showAlert(`The depository did not ${action} ${refused.join(', ')}.`)
    if (refused.length < rows.length) await this.refreshEDISRptData()
  }

  private refreshEDISRptData() {
    this.summary = this.revokeSummary = undefined
    return this.load()
  }

  async copyText() {
    await copyText(this.dematAccNo)
    toastservice.showAtBottom('Demat A/c No. copied to clipboard.')
  }

  closePage(result: DepositoryCheck = stop) {
    if (this.closing.signal.aborted) return
    this.closing.abort()
    this.emit('close', result)
  }
}
