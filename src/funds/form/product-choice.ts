import { Model } from '@/core/screen'
import type { Numeric } from '@/market/figures/numbers'
import type { ProductFundsRow } from '@/services'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import { productBalances, type ProductBalance } from '@/account/balances'

/** The product that money goes into or comes out of: the one handed over, else the default one. */
export class ProductChoice extends Model {
  products: Loaded<ProductBalance[]> = loading()
  showAccounts = false
  private productId?: string

  constructor(
    handed: ProductFundsRow | undefined,
    private readonly format: (amount: Numeric | undefined) => string,
  ) {
    super()
    this.productId = handed?.sProductId
  }

  /** Stale balances are dropped while new ones are read, so no amount is checked against them. */
  async load() {
    this.products = loading()
    const products = await productBalances.current()
    this.products = products ? ready(products) : failed<ProductBalance[]>('Your funds could not be loaded.')()
  }

  /** The form stays as it is while changed balances are read. */
  async follow() {
    const products = await productBalances.current()
    if (products) this.products = ready(products)
  }

  get list() {
    return this.products.data ?? []
  }

  get selected(): ProductBalance | undefined {
    return this.find(this.productId) ?? this.list[0]
  }

  find(productId: string | undefined) {
    return this.list.find(({ sProductId }) => sProductId === productId)
  }

  balanceText(productId: string) {
    return this.format(this.find(productId)?.balanceAmount)
  }

  select(productId: string) {
    this.productId = productId
  }
}
