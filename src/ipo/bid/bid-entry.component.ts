import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { passes } from '@/core/dialogs/objection'
import { knows } from '@/core/kinds'
import { logError } from '@/core/log'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { DetailsSheet } from '@/core/widgets/details-sheet'
import { openBidPayment } from '@/funds/public/pay-bid'
import type { IPOBidRow, IPOCategory } from '@/services'
import type { DematAccount } from '@/services/records'
import { fetchContentFile } from '@/shell/public/broker/content-file'
import { getUserProfileData } from '@/shell/public/user/user-profile'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import type { IssueFacts } from '../details/issue-facts'
import { bidRequest } from './bid-request'
import {
  amountBeforeDiscount,
  amountPayable,
  bidsRefusal,
  isFixedPrice,
  isLowered,
  lotErrorOf,
  mostBids,
  priceErrorOf,
  type IPOBidEntry,
  type WholeIssue,
} from './bids'

export interface BidEntryProps {
  order: WholeIssue
  facts: IssueFacts
  /** The application to change; undefined for a new one. */
  application: IPOBidRow | undefined
}
export interface BidEntryEvents {
  messageEvent: []
}

/** Two depository participants may give the same account number. */
const keyOf = ({ dpId, clientBeneficiaryId }: DematAccount) => `${dpId}|${clientBeneficiaryId}`

/** An application names the account in full. */
const accountsOf = () =>
  g.User.profileDPDetails.filter((account) => knows(account, 'dpId', 'clientBeneficiaryId'))

async function loadAccounts() {
  if (!accountsOf().length) await getUserProfileData()
  if (!accountsOf().length) throw new Error('There is no depository account')
  return accountsOf()
}

/**
 * The form of an application: up to three bids, for a category and a depository account. It sends nothing itself: the
 * payment screen takes the UPI id and places the application.
 */
export class PopupIpoOrderentry extends DetailsSheet<BidEntryProps, BidEntryEvents> {
  readonly modifyBidOrder = this.props.application !== undefined
  readonly fixedIssueType = isFixedPrice(this.props.order)
  bids: IPOBidEntry[] = []
  /** The bid whose fields are shown. */
  openBid = 0
  private lastId = 0

  accounts: Loaded<DematAccount[]> = loading()
  private pickedAccount?: string
  private pickedCategory?: string
  chooser: '' | 'demat' | 'category' = ''

  termsAndCondition = this.modifyBidOrder
  ipoIssuedCheck = false
  terms: 'closed' | 'loading' | 'open' = 'closed'
  termsText = ''

  onCreate() {
    for (const bid of this.props.application?.bids ?? [])
      this.add({
        Price: String(bid.cutOff ? this.props.order.MaxPrice : bid.price),
        Lot: String(bid.lot),
        Cutoff: bid.cutOff === true,
        BidNo: bid.bidNo,
      })
    if (!this.bids.length) this.addNewBid()
    this.observe(
      () => JSON.stringify([this.bids, this.pickedCategory, this.termsAndCondition]),
      () => passes(undefined),
    )
    void this.load()
  }

  /** Loads what is missing, also after a failure. */
  load() {
    return Promise.all([this.props.facts.load(), this.modifyBidOrder ? undefined : this.getUserDetails()])
  }

  private async getUserDetails() {
    if (this.accounts.state === 'ready') return
    this.accounts = loading()
    this.accounts = await loadAccounts().then(
      ready,
      failed<DematAccount[]>('Your depository account could not be loaded.'),
    )
  }

  /** What keeps the form from being sent until it is loaded again. */
  get loadFailure() {
    const { details } = this.props.facts
    if (details.state === 'failed') return details.reason
    return this.accounts.state === 'failed' ? this.accounts.reason : ''
  }

  get Series() {
    return this.props.facts.details.data?.Series ?? ''
  }

  get PAN() {
    return g.User.PAN
  }

  get account(): DematAccount | undefined {
    const list = this.accounts.data ?? []
    return (
      list.find((account) => keyOf(account) === this.pickedAccount) ??
      list.find(({ defaultDP }) => defaultDP) ??
      list[0]
    )
  }

  get accountOptions() {
    return (this.accounts.data ?? []).map((account) => ({
      value: keyOf(account),
      text: account.clientBeneficiaryId,
    }))
  }

  get chosenAccount() {
    return this.account && keyOf(this.account)
  }

  /** Takes a value of `accountOptions`. */
  setDPValue(key: string) {
    this.pickedAccount = key
  }

  get categories() {
    return this.props.facts.details.data?.CategoryWise ?? []
  }

  get selectedCategory(): IPOCategory | undefined {
    const { application } = this.props
    const code = (application?.appCategoryCode ?? this.pickedCategory)?.toUpperCase()
    const found = this.categories.find(({ AppCategoryCode }) => AppCategoryCode.toUpperCase() === code)
    return found ?? (application ? undefined : this.categories[0])
  }

  /** Not every category may bid at the price that the issue closes at. */
  get showCutOff() {
    const category = this.selectedCategory
    return (
      !this.fixedIssueType &&
      !!category?.BidCutOffFlag &&
      category?.AppCategoryCode.toUpperCase() !== c.C_S_IPO_APP_CATEGORY_NIB
    )
  }

  /** The first bid loses its cut-off, which the client may choose anew for the other category. */
  setCategory(code: string) {
    this.pickedCategory = code
    this.setBidCutOff(this.bids[0]!)
  }

  get totalPayableAmount() {
    return amountPayable(this.props.order, this.bids, this.selectedCategory)
  }

  get canAddBid() {
    return this.bids.length < mostBids && !this.fixedIssueType
  }

  addNewBid() {
    if (this.bids.length && !this.canAddBid) return
    const { order } = this.props
    this.add({
      Price: String(order.MaxPrice),
      Lot: String(order.nMinimumLotBIDQty ?? ''),
      Cutoff: false,
      BidNo: '',
    })
  }

  private add(bid: Omit<IPOBidEntry, 'id'>) {
    this.openBid = ++this.lastId
    this.bids.push({ id: this.openBid, ...bid })
  }

  removeBid({ id }: IPOBidEntry) {
    if (this.bids.length > 1) this.bids = this.bids.filter((bid) => bid.id !== id)
  }

  editBid({ id }: IPOBidEntry) {
    this.openBid = id
  }

  /** A typed price replaces the cut-off for good, also when a later category allows one again. */
  changePrice(bid: IPOBidEntry, text: string) {
    bid.Price = text
    bid.Cutoff = false
  }

  changeLot(bid: IPOBidEntry, text: string) {
    bid.Lot = text
  }

  /** A bid that loses its cut-off stays at the highest price. */
  setBidCutOff(bid: IPOBidEntry, isOn = false) {
    if (isOn) bid.Price = String(this.props.order.MaxPrice)
    bid.Cutoff = isOn
  }

  maximizeLotQtyBid(bid: IPOBidEntry) {
    bid.Lot = String((Number(bid.Lot) || 0) + 1)
  }

  minimizeLotQtyBid(bid: IPOBidEntry) {
    bid.Lot = String(Math.max(1, (Number(bid.Lot) || 0) - 1))
  }

  hasError(bid: IPOBidEntry) {
    const { order } = this.props
    return Boolean(priceErrorOf(order, bid) || lotErrorOf(order, bid))
  }

  private get isBelowMinimum() {
    const { order } = this.props
    return amountBeforeDiscount(order, this.bids) < (order.MinAmount ?? 0)
  }

  get canPlace() {
    const { details } = this.props.facts
    const isLoaded = details.state === 'ready' && (this.modifyBidOrder || this.account !== undefined)
    const isNamed =
      !!this.selectedCategory?.AppCategoryCode && !!(this.props.application?.Series || this.Series)
    return isLoaded && isNamed && !this.isBelowMinimum && !this.bids.some(this.hasError)
  }

  /** Why "Place Bid" is disabled although each bid by itself is in order. */
  get minimumNote() {
    const { MinAmount } = this.props.order
    return MinAmount && this.isBelowMinimum && !this.bids.some(this.hasError)
      ? `The least amount for an application is ₹${MinAmount}`
      : ''
  }

  get priceHint() {
    const tick = this.props.facts.details.data?.TickSize
    return tick ? `Price tick: ${tick}` : ''
  }

  get ipoConsentEnabled() {
    return ['TRUE', 'ON'].includes(String(settings.publicIssues?.consent_enable).toUpperCase())
  }

  /** The first reason why the application cannot go on, or "". */
  validateOrder() {
    const { order, facts, application } = this.props
    if (!this.termsAndCondition) return 'Kindly accept the Terms & Conditions'
    if (this.ipoConsentEnabled && !this.ipoIssuedCheck)
      return settings.publicIssues?.consent_validation_msg || 'Kindly accept the Consent Tick box .'
    const refusal = bidsRefusal(order, this.bids, facts.details.data?.TickSize, this.selectedCategory)
    if (refusal) return refusal
    const isHNI = application?.appCategoryCode.toUpperCase() === c.C_S_IPO_APP_CATEGORY_NIB
    return isHNI && isLowered(this.bids, application.bids)
      ? 'The user can only increase the bid quantity and price but cannot lower it'
      : ''
  }

  placeOrder() {
    if (!this.canPlace || !passes(this.validateOrder(), toastservice.showWithButton)) return
    const { order, application } = this.props
    openBidPayment({
      ipoOEObj: bidRequest(
        order,
        this.bids,
        this.showCutOff,
        {
          Series: this.Series,
          AppCategoryCode: this.selectedCategory?.AppCategoryCode ?? '',
          DPId: this.account?.dpId ?? '',
          BeneficiaryId: this.account?.clientBeneficiaryId ?? '',
        },
        application,
      ),
      totalPayableAmount: this.totalPayableAmount,
      OfferName: order.OfferName,
      LotSize: order.nMarketLotBIDQty,
      applications: order.OrderBookData ?? [],
    })
  }

  async showTermsconditions() {
    if (this.terms !== 'closed') return
    this.terms = 'loading'
    this.termsText ||= await fetchContentFile(`v1/${c.C_S_IPO_TERMS_CONDITION_FILE}`).catch(
      (error: unknown) => {
        logError('PopupOrderEntry', 'showTermsconditions', error)
        return ''
      },
    )
    if (this.terms !== 'loading') return
    this.terms = this.termsText && this.isShown ? 'open' : 'closed'
    if (!this.termsText)
      toastservice.showAtBottom('Unable to load the terms and conditions, please try again.')
  }

  closeTerms() {
    this.terms = 'closed'
  }

  override onWillLeave() {
    super.onWillLeave()
    this.chooser = ''
    this.closeTerms()
    passes(undefined)
  }

  protected report() {
    this.emit('messageEvent')
  }
}
