/*
 * Lists a client's bank accounts and the payment gateways, and begins payments into the account.
 * `beginPayment` runs a request through the product, bank, gateway and limit checks before it
 * registers an expected payment. The money is added by that payment's `settle` callback, not by
 * the request. Which gateway was chosen decides the form of the reply: checkout data, UPI app data
 * or the address of a page. `productOf`, `bankOf` and `amountOf` are exported, so their checks
 * hold for other callers as well.
 */
import type { Bank, Client } from '../../accounts/client'
import { fundLimits } from '../../accounts/entitlements'
import { paise } from '../../exchange/contract-value'
import { addMoney, FUNDS, productNames, TRADING } from '../../exchange/movements'
import { expectPayment, paymentPage } from '../../exchange/payments'
import { Refusal, type Call } from '../../http/router'
import { fieldsOf, refusal, success, textOf } from '../gateway'
import { withAddresses } from '../masters'
import { priceOf, trading, withDevice } from './requests'

/**
 * The first row of the list given is the default one. Callers that filter by product first can
 * therefore get another default than the full list has. A bank without a product is sent as
 * product 0.
 */
const accountRow = ({ id, name, account, ifsc, product, payInOnly }: Bank, i: number) => ({
  nProductCode: Number(product ?? 0),
  sBankId: id,
  sBankName: name,
  sMasterBankId: id,
  sAccountNo: account,
  sCustomerId: account.slice(-6),
  bDefault: i === 0 ? 1 : 0,
  bWithdrawAllowed: !payInOnly,
  sRef: `REF${i + 1}`,
  sIFSC: ifsc,
  sAccountType: 'SB',
})

/**
 * A bank that names no product serves them all.
 */
const serves = ({ product }: Bank, wanted = '') => !product || product === wanted

const gateway = (id: string, sMappedBankName: string) => ({
  sMasterBankId: id,
  sMappedBankId: id,
  sMappedBankName,
  sBankId: id,
})

/**
 * This id and the next are both offered in the lists and compared in `beginPayment`, where they
 * select the form of the reply.
 */
const CHECKOUT = 'UPIRAZORPAY'
const UPI_APP = 'UPIAPP'

/** Net banking and the gateway list lead to a page. */
const gateways = [gateway('PRACTICEPG', 'Practice Pay'), gateway('PRACTICEDIRECT', 'Practice Direct')]

/**
 * Keyed by product. The same table is listed by `getUPIDetails` and checked by `beginPayment`, so
 * what is shown and what is accepted cannot drift apart.
 */
const upiGateways: Record<string, typeof gateways> = {
  [TRADING]: [
    gateway('PRACTICEPG', 'Practice Pay'),
    gateway(CHECKOUT, 'Practice Checkout'),
    gateway(UPI_APP, 'Practice UPI App'),
  ],
  [FUNDS]: [gateway('PRACTICEPG', 'Practice Pay')],
}

const isUpiId = (value: unknown) => /^[\w.-]+@\w+$/.test(textOf(value))

/** Fields separated by "|", each in its numbered place. */
const clientRecord = (fields: Record<number, string>) =>
  Array.from({ length: 22 }, (_, i) => fields[i] ?? '').join('|')

/** Begins a payment. It moves no money: the client pays where the reply says. */
function beginPayment({ body, headers }: Call, client: Client) {
  const { amount, productId, bankId, accNo, mode, route, upiId } = withDevice(body)
  // Read before the bank, because `bankOf` also checks that the account is linked to this product.
  const product = productOf(productId)
  const bank = bankOf(client, bankId, accNo, product)
  const offered = mode === 'UP' ? upiGateways[product] : gateways
  // A payment without a route is let through and ends at the page below.
  if (textOf(route) && !offered?.some(({ sBankId }) => sBankId === route))
    return refusal('This payment gateway is not available for the product')
  // The UPI ID may be left out, but one that is given has to be well formed.
  if (mode === 'UP' && textOf(upiId) && !isUpiId(upiId)) return refusal('Invalid UPI ID')
  // Net banking, NB, has a limit of its own. An amount exactly at the limit is accepted.
  if (amountOf(amount) > (mode === 'NB' ? fundLimits.add_NB : fundLimits.add))
    return refusal('The amount is above the limit')
  const purpose = productNames[product] ?? ''
  const payment = expectPayment({
    payer: client.name,
    amount: amountOf(amount),
    purpose,
    // Must not run inside `expectPayment`, because `payment` has no value until that call returns.
    // It adds the amount kept on the payment, to the product and under the bank chosen here.
    settle: (paid) => addMoney(client.ledger, payment.amount, product, bank.name, paid),
  })
  const { userId, email, mobile } = client
  const TxnRefNo = payment.ref
  if (route === CHECKOUT) {
    // The keys are places counted from 0 in a record of 22. Places not named stay empty, so the
    // separators keep their number.
    const fields = {
      4: bank.account,
      11: userId,
      13: email,
      14: mobile,
      19: bank.ifsc,
      20: bank.name,
      21: purpose,
    }
    return success({
      TxnRefNo,
      orderId: TxnRefNo,
      checkoutKey: 'practice-checkout',
      clientRecord: clientRecord(fields),
    })
  }
  // The reply for the app names a payee to pay to, where the other two lead to a checkout or a
  // page.
  if (route === UPI_APP)
    return success({
      TxnRefNo,
      payeeUpiId: 'broker@practice',
      clientRecord: clientRecord({ 11: userId, 13: '6211' }),
    })
  // Every route left over, an empty one included, gets a page to pay on.
  return success({ TxnRefNo, url: withAddresses(paymentPage(payment), headers) })
}

export const routes = [
  /** With a banking option the banks for paying in, without one the accounts for paying out. */
  trading('GET', 'v1/getBanksForSelectedProduct/:product/*option', ({ params }, { banks }) => {
    // Filtered before the rows are made, so default mark and `sRef` count within the banks of this
    // product.
    const rows = banks.filter((bank) => serves(bank, params.product)).map(accountRow)
    if (!params.option) return success(rows)
    const [first] = rows
    // Bank, account and customer id of the first row. If no bank serves the product, the three
    // undefined parts join to "||".
    const PGDefaultBank = [first?.sBankId, first?.sAccountNo, first?.sCustomerId].join('|')
    return success([rows, [{ PGDefaultBank }]])
  }),
  trading('GET', 'v1/getMappedBanksList/:product/:bank', () =>
    success(gateways.map((one) => ({ ...one, nBlockThirdParty: '1' }))),
  ),
  trading('GET', 'v1/getUPIDetails', () =>
    success(
      Object.entries(upiGateways).flatMap(([sProductId, rows]) =>
        rows.map((row) => ({ ...row, sProductId })),
      ),
    ),
  ),
  trading('GET', 'v1/getGatewayDetails/:product', () => success(gateways)),
  trading('GET', 'v2/getBankAccList', (_call, { banks }) => success(banks.map(accountRow))),
  trading('GET', 'v1/getDefaultBankDetails/:product', (_call, { banks }) =>
    success(banks.slice(0, 1).map(accountRow)),
  ),
  trading('GET', 'v1/banklist', () =>
    success(
      ['Practice Bank', 'Deccan Bank', 'Coast & Hills Bank'].map((sBankName, i) => ({
        sBankId: `B${i + 1}`,
        sBankName,
      })),
    ),
  ),
  trading('GET', 'v1/getBrokerCode/:bank', () => success({ brokerCode: 'PRACTICE' })),
  trading('POST', 'v1/validateUPI', ({ body }) =>
    Object.values(fieldsOf(body)).some(isUpiId) ? success({ valid: true }) : refusal('Invalid UPI ID'),
  ),

  trading('POST', 'v1/fundsAdd', beginPayment),
]

/** Money comes from, and goes to, the client's own accounts only; without a word the first. */
export function bankOf({ banks }: Client, bankId: unknown, accNo: unknown, product: string): Bank {
  // An empty value fits every bank, so a request may name the bank, the account, both or neither.
  const fits = (asked: unknown, own: string) => [own, ''].includes(textOf(asked))
  // Both values have to fit the same bank. The first that fits is taken, even if a later one would
  // serve the product.
  const bank = banks.find(({ id, account }) => fits(bankId, id) && fits(accNo, account))
  if (!bank) throw new Refusal(400, 'This bank account is not yours')
  if (!serves(bank, product)) throw new Refusal(400, 'This bank account is not linked to the product')
  return bank
}

export function productOf(value: unknown): string {
  // Without a value the trading product is meant. An unknown one is refused, not replaced.
  const id = textOf(value) || TRADING
  if (id !== TRADING && id !== FUNDS) throw new Refusal(400, 'There is no such product')
  return id
}

export function amountOf(value: unknown): number {
  const amount = paise(priceOf(value))
  // Tested after the conversion, so that an amount which comes out as 0 is refused too.
  if (!amount) throw new Refusal(400, 'The amount is missing')
  return amount
}
