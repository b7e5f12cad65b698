import { accountKey, linkedAccounts } from '@/account/linked-accounts'
import { Model } from '@/core/screen'
import type { BankAccount } from '@/services'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import type { ProductChoice } from './product-choice'

export const accountText = ({ sBankId, sAccountNo }: BankAccount) =>
  `${sBankId || '–'} XX${sAccountNo.slice(-4) || '–'}`

/** The linked bank accounts that serve the chosen product, and the chosen one. */
export class AccountChoice extends Model {
  accounts: Loaded<BankAccount[]> = loading()
  showBankAcc = false
  private picked?: string

  constructor(
    private readonly product: ProductChoice,
    private readonly isAllowed: (account: BankAccount) => boolean = () => true,
  ) {
    super()
  }

  async fillBankAccList() {
    if (this.accounts.state === 'ready') return
    this.accounts = loading()
    this.accounts = await linkedAccounts().then(
      ready,
      failed<BankAccount[]>('Your bank accounts could not be loaded.'),
    )
  }

  get BankAccList() {
    return (this.accounts.data ?? []).filter(
      (account) =>
        (this.isProductsOwn(account) || String(account.nProductCode) === '0') && this.isAllowed(account),
    )
  }

  /** The user's pick counts only while the product has that account. */
  get selected(): BankAccount | undefined {
    const list = this.BankAccList
    const defaults = list.filter(({ bDefault }) => bDefault)
    const picked = list.find((account) => accountKey(account) === this.picked)
    return picked ?? defaults.find(this.isProductsOwn) ?? defaults[0] ?? list[0]
  }

  /** An account may be listed both for the product and for every product. */
  get options() {
    const texts = new Map(this.BankAccList.map((account) => [accountKey(account), accountText(account)]))
    return [...texts].map(([value, text]) => ({ value, text }))
  }

  get chosen() {
    return this.selected && accountKey(this.selected)
  }

  showBankAccounts() {
    this.showBankAcc = this.options.length > 1
  }

  /** Takes a value of `options`; without one the default account is chosen again. */
  onBankAccChanges(key?: string) {
    this.picked = key
  }

  private isProductsOwn({ nProductCode }: BankAccount) {
    return String(nProductCode) === this.product.selected?.sProductId
  }
}
