import { productBalances, type ProductBalance } from '@/account/balances'
import { Model } from '@/core/screen'
import type { Numeric } from '@/market/figures/numbers'
import type { ProductFundsRow } from '@/services'
import { failed, loading, ready, type Loaded } from '@/ui/components'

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

  /**
   * The form stays as it is while changed balances are read. A product that the reply leaves out keeps its place, without
   * a balance: the form would otherwise go over to another product, and send the typed amount from there.
   */
  async follow() {
    const products = await productBalances.current()
    if (!products) return
    const now = new Map(products.map((product) => [product.sProductId, product]))
    const known = this.list.map(
      (product) => now.get(product.sProductId) ?? { ...product, balanceAmount: undefined },
    )
    this.products = ready(known.length ? known : products)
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
