import { toastservice } from '@/core/dialogs'
import { Model } from '@/core/screen'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import { AccountChoice } from '../form/account-choice'
import type { ProductChoice } from '../form/product-choice'
import { forget, recall, remember } from '../form/remembered'
import {
  getBankList,
  getGatewayDetails,
  getMappedBankList,
  upiGatewaysOf,
  type Bank,
  type Route,
} from './routes'

export const noAccount = 'No linked bank account found.'

/** The bank account and the route of a payment. Both follow the product and the mode. */
export class RouteChoice extends Model {
  readonly account: AccountChoice
  /** "UP" UPI, "NB" net banking, "NEFT", or the code of a gateway list. */
  mode = 'NB'
  routes: Loaded<Route[]> = loading()
  /** Offered in net banking when the product has no linked account. */
  bankList: Bank[] = []
  showRoutes = false
  showBanks = false
  /** "Remember this choice" of the UPI gateway. */
  paymentGatewaychoice = false
  private routeId?: string
  private bankId?: string
  private turn = 0

  constructor(private readonly product: ProductChoice) {
    super()
    this.account = new AccountChoice(product)
  }

  get usesAccount() {
    return this.mode === 'UP' || this.mode === 'NB'
  }

  /** A chosen or remembered route counts only while it is in the list. */
  get route() {
    const routes = this.routes.data ?? []
    return routes.find(({ id }) => id === this.routeId) ?? routes.at(0)
  }

  get bank() {
    const banks = this.bankList
    return (
      banks.find(({ id }) => id === this.bankId) ?? banks.find(({ isDefault }) => isDefault) ?? banks.at(0)
    )
  }

  /** False while the accounts or the routes are loading, and when they could not be loaded. */
  get isLoaded() {
    return this.routes.state === 'ready' && (!this.usesAccount || this.account.accounts.state === 'ready')
  }

  /** The bank and the account that the payment names. */
  get payer() {
    const account = this.usesAccount ? this.account.selected : undefined
    return {
      bankId: account?.sBankId ?? this.bank?.id ?? '',
      accNo: account?.sAccountNo ?? this.bank?.accNo ?? '',
    }
  }

  /** Call it after every change of the product too. Only the account that was picked stays. */
  setMode(mode: string) {
    this.mode = mode
    this.bankList = []
    this.bankId = undefined
    return this.load()
  }

  async load() {
    const productId = this.product.selected?.sProductId
    const turn = ++this.turn
    this.routes = loading()
    if (productId === undefined) return
    const isCurrent = () => turn === this.turn
    const [routes, remembered] = await Promise.all([
      this.readRoutes(productId, isCurrent).then(
        ready,
        failed<Route[]>('The payment gateways could not be loaded.'),
      ),
      this.mode === 'UP' ? recall('UPI_PAYMENT_GATEWAY') : '',
    ])
    if (!isCurrent()) return
    this.routes = routes
    this.routeId = remembered
    this.paymentGatewaychoice = this.route?.id === remembered
  }

  private async readRoutes(productId: string, isCurrent: () => boolean) {
    const { mode, account } = this
    if (!this.usesAccount) return mode === 'NEFT' ? [] : getGatewayDetails(productId)
    await account.fillBankAccList()
    // The account line reports its own failure, and its retry comes back here.
    if (account.accounts.state !== 'ready') return []
    if (mode === 'UP') return upiGatewaysOf(productId)
    if (!account.selected && !this.bankList.length) {
      const banks = await getBankList(productId)
      if (!isCurrent()) return []
      this.bankList = banks
      if (!banks.length) toastservice.showWithButton(noAccount)
    }
    const { bankId } = this.payer
    return bankId ? getMappedBankList(productId, bankId) : []
  }

  /** In net banking the account's bank decides the routes. */
  async onBankAccChanges(key: string) {
    this.account.onBankAccChanges(key)
    if (this.mode === 'NB') await this.load()
  }

  onBankChanges(bankId: string) {
    this.bankId = bankId
    return this.load()
  }

  async onRouteChanges(routeId: string) {
    this.routeId = routeId
    if (this.mode === 'UP' && this.paymentGatewaychoice) await this.rememberPaymentGateway(true)
  }

  async rememberPaymentGateway(isTicked = false) {
    this.paymentGatewaychoice = isTicked
    if (isTicked && this.route) await remember('UPI_PAYMENT_GATEWAY', this.route.id)
    else await forget('UPI_PAYMENT_GATEWAY')
  }
}
