import type { Bank, Client } from '../../accounts/client'
import { dayText, momentOfDay, stamp, timeText } from '../../clock'
import { isShare, paise } from '../../exchange/contract-value'
import { fundsOf, gainOf, marginOfPosition, type Funds } from '../../exchange/funds'
import type { Ledger, Position } from '../../exchange/ledger'
import {
  addMoney,
  balanceOf,
  callBack,
  FUNDS,
  moveMoney,
  productNames,
  TRADING,
  withdrawMoney,
  type Movement,
} from '../../exchange/movements'
import { expectPayment, paymentPage } from '../../exchange/payments'
import { Refusal } from '../../http/router'
import { locatorOf } from '../../market/instrument'
import { fieldsOf, numberOf, refusal, success, textOf } from '../gateway'
import { withAddresses } from '../masters'
import { priceOf, trading, withDevice } from './requests'

/** One limit line: what the whole account has, and what of it trading may use. */
const line = (sDescription: string, amount = 0, sDisplayLable = '') => ({
  sDescription,
  sDisplayLable,
  nTotal: amount.toFixed(2),
  nTrading: amount.toFixed(2),
})

const markets: readonly [name: string, holds: (position: Position) => boolean][] = [
  ['Equity Position', ({ instrument }) => isShare(instrument)],
  ['Currency Position', ({ instrument }) => locatorOf(instrument) > 100],
  ['Commodity Position', ({ instrument }) => /COM|FUTSPT|OPTFUT/.test(instrument.sInstrumentName)],
  ['Derivative Position', () => true],
]

/** The same figure for each market; every position counts once. */
function byMarket({ positions }: Ledger, figure: (position: Position) => number) {
  const sums = new Map(markets.map(([name]) => [name, 0]))
  for (const position of positions) {
    const name = markets.find(([, holds]) => holds(position))?.[0] ?? ''
    sums.set(name, (sums.get(name) ?? 0) + figure(position))
  }
  return [...sums].map(([name, amount]) => line(name, amount))
}

/** The captions are what the app looks for; the positions follow under the three that are split by market. */
function limitLines(ledger: Ledger, funds: Funds) {
  const deposit = funds.opening + funds.added
  return [
    line('Total Trading Power Limit', paise(funds.available + funds.used), 'Total limit'),
    line('Total Utilization', funds.used),
    line('Deposit', deposit),
    line('Cash Deposit', funds.opening),
    ...['Notional Deposit', 'Adhoc Deposit', 'Overdraft Limit', 'Misc. Deposit', 'Manual Collateral'].map(
      (name) => line(name),
    ),
    line('Funds Transferred Today', funds.added),
    line('Funds withdrawal/Allocation', funds.withdrawn),
    ...[
      'Collateral',
      'DP Collateral',
      'Pool Collateral',
      'SAR Collateral',
      'DP Pledged Collateral',
      'Pool Pledged Collateral',
      'Maximum Collateral Limit',
    ].map((name) => line(name)),
    line('Credit For Sale', funds.creditForSale),
    line('DP CFS', funds.creditForSale),
    ...['Pool CFS', 'SAR CFS', 'Maximum CFS Limit', 'Option CFS', 'Maximum Option CFS'].map((name) =>
      line(name),
    ),
    line('Multiplier', 1),
    line('Limit Utilization', funds.used),
    ...byMarket(ledger, marginOfPosition),
    line('Booked Profit/Loss', funds.booked),
    ...byMarket(ledger, (position) => gainOf(position).booked),
    line('MTM Profit/Loss', funds.open),
    ...byMarket(ledger, (position) => gainOf(position).open),
    line('Net Available Funds', funds.available),
    line('For Allocation/Withdrawal', funds.withdrawable),
  ]
}

function buyingPower(funds: Funds) {
  const groups: [string, number, [string, number][]][] = [
    [
      'Available Balance',
      funds.available,
      [
        ['Opening Balance', funds.opening],
        ['Funds Added', funds.added],
        ['Funds Withdrawn', -funds.withdrawn],
        ['Credit For Sale', funds.creditForSale],
        ['Booked Profit/Loss', funds.booked],
      ],
    ],
    ['Margin Used', funds.used, [['Positions and open orders', funds.used]]],
    ['MTM Profit/Loss', funds.open, []],
  ]
  return groups.flatMap(([name, value, details], i) => [
    { nId: i + 1, sName: name, nValue: value.toFixed(2), sReferenceHeader: '' },
    ...details.map(([sName, amount]) => ({
      nId: 0,
      sName,
      nValue: amount.toFixed(2),
      sReferenceHeader: name,
    })),
  ])
}

const productRows = (ledger: Ledger) =>
  [TRADING, FUNDS].map((id) => ({
    sProductId: id,
    sProductName: productNames[id],
    balanceAmount: balanceOf(ledger, id).toFixed(2),
    bDefaultProd: id === TRADING ? 1 : 0,
    periodicities: [id],
  }))

const accountRow = ({ id, name, account, ifsc }: Bank, i: number) => ({
  nProductCode: 0,
  sBankId: id,
  sBankName: name,
  sMasterBankId: id,
  sAccountNo: account,
  sCustomerId: account.slice(-6),
  bDefault: i === 0 ? 1 : 0,
  bWithdrawAllowed: true,
  sRef: `REF${i + 1}`,
  sIFSC: ifsc,
  sAccountType: 'SB',
})

const gateways = [
  {
    sMasterBankId: 'PRACTICEPG',
    sMappedBankId: 'PRACTICEPG',
    sMappedBankName: 'Practice Pay',
    sBankId: 'PRACTICEPG',
  },
]

const LARGEST_PAYMENT = 5_000_000

const kinds = { added: 'A', moved: 'AL', withdrawn: 'W' }

const movementRow = (movement: Movement) => ({
  type: kinds[movement.kind],
  Status: movement.kind === 'withdrawn' ? movement.status : movement.status === 'FAILED' ? '1' : '0',
  nResponseCode: movement.status === 'FAILED' ? 1 : 0,
  nAmount: movement.amount,
  sProductId: movement.productId,
  sProductName: productNames[movement.productId],
  sFromProductName: productNames[movement.fromProductId] ?? '',
  sBankName: movement.bank,
  sBankRefNo: movement.bankRef,
  nTxnRefNo: movement.no,
  DateTime: `${dayText(movement.at)}T${timeText(movement.at)}`,
  DispDateTime: stamp(movement.at),
})

/** "06-27-2025", with the month first, or "27-Jun-2025"; anything else leaves that end open. */
function dayOf(value: unknown, open: number): number {
  const [, month, day, year] = /^(\d\d)-(\d\d)-(\d{4})$/.exec(textOf(value)) ?? []
  return momentOfDay(year ? `${day}-${month}-${year}` : textOf(value)) ?? open
}

function report({ ledger }: Client, body: unknown) {
  const { FromDate, ToDate, fund_type, minAmt, maxAmt } = fieldsOf(body)
  const from = dayOf(FromDate, 0)
  const to = dayOf(ToDate, Infinity) + 86_400_000
  const most = numberOf(maxAmt) || Infinity
  return ledger.movements
    .filter(({ at, amount }) => at >= from && at < to && amount >= numberOf(minAmt) && amount <= most)
    .filter(({ kind }) => !textOf(fund_type) || kinds[kind].endsWith(textOf(fund_type).replace('T', 'L')))
    .map(movementRow)
    .reverse()
}

export const routes = [
  trading('GET', 'v1/producteWiseBalance/', (_call, { ledger }) => success(productRows(ledger))),
  trading('GET', 'v1/peridiocityWiseBalance', ({ query }, { ledger }) => {
    const funds = fundsOf(ledger)
    if (query.type === 'BP') return { status: 'SUCCESS', data: { data: buyingPower(funds) } }
    return success([
      { id: TRADING, name: 'Normal', data: limitLines(ledger, funds) },
      { id: FUNDS, name: 'Mutual Funds', data: [line('Net Available Funds', ledger.aside)] },
    ])
  }),
  trading('GET', 'v1/getPurchasePower', (_call, { ledger }) =>
    success({ purchasePower: fundsOf(ledger).available }),
  ),
  trading('GET', 'v1/getBalanceDetails/*which', (_call, { ledger }) =>
    success({ ledgerBalance: fundsOf(ledger).available.toFixed(2) }),
  ),

  /** With a banking option the banks for paying in, without one the accounts for paying out. */
  trading('GET', 'v1/getBanksForSelectedProduct/:product/*option', ({ params }, { banks }) => {
    const rows = banks.map(accountRow)
    if (!params.option) return success(rows)
    const [first] = rows
    const PGDefaultBank = [first?.sBankId, first?.sAccountNo, first?.sCustomerId].join('|')
    return success([rows, [{ PGDefaultBank }]])
  }),
  trading('GET', 'v1/getMappedBanksList/:product/:bank', ({ params }) =>
    success(gateways.map((gateway) => ({ ...gateway, sBankId: params.bank, nBlockThirdParty: '1' }))),
  ),
  trading('GET', 'v1/getUPIDetails', () =>
    success([TRADING, FUNDS].map((sProductId) => ({ ...gateways[0], sProductId }))),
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
    Object.values(fieldsOf(body)).some((value) => /^[\w.-]+@\w+$/.test(textOf(value)))
      ? success({ valid: true })
      : refusal('Invalid UPI ID'),
  ),

  /** Begins a payment: the client confirms it on the page that the answer names. */
  trading('POST', 'v1/fundsAdd', (call, client) => {
    const { amount, productId, bankId, accNo } = withDevice(call.body)
    const bank = bankOf(client, bankId, accNo)
    const product = productOf(productId)
    if (amountOf(amount) > LARGEST_PAYMENT) return refusal('The amount is above the limit')
    const payment = expectPayment({
      payer: client.name,
      amount: amountOf(amount),
      purpose: productNames[product] ?? '',
      settle: (paid) => addMoney(client.ledger, payment.amount, product, bank.name, paid),
    })
    return success({ TxnRefNo: payment.ref, url: withAddresses(paymentPage(payment), call.headers) })
  }),
  trading('GET', 'v1/fundTransferMappedProduct/:product', ({ params }) =>
    success([TRADING, FUNDS].filter((id) => id !== params.product).map((nToProductId) => ({ nToProductId }))),
  ),
  trading('POST', 'v1/fundsTransfer', ({ body }, { ledger }) => {
    const { moveFromProductID, moveToProductID, transferAmount } = withDevice(body)
    const moved = moveMoney(
      ledger,
      productOf(moveFromProductID),
      productOf(moveToProductID),
      amountOf(transferAmount),
    )
    return moved ? success({ TxnRefNo: moved.no }) : refusal('There is not enough free balance')
  }),
  trading('POST', 'v1/fundsWithdrawal', (call, client) => {
    const { amount, productId, bankId, accNo } = withDevice(call.body)
    const bank = bankOf(client, bankId, accNo)
    const paid = withdrawMoney(client.ledger, amountOf(amount), productOf(productId), bank.name)
    return paid ? success({ TxnRefNo: paid.no }) : refusal('The amount is more than you can withdraw')
  }),
  trading('POST', 'v1/fundsWithdrawalCancellation', ({ body }, { ledger }) =>
    callBack(ledger, textOf(fieldsOf(body).TxnRefNo))
      ? success()
      : refusal('This request cannot be cancelled any more'),
  ),
  trading('POST', 'v1/fundsReport', ({ body }, client) => success(report(client, body))),
]

/** Money comes from, and goes to, the client's own accounts only; without a word the first. */
function bankOf({ banks }: Client, bankId: unknown, accNo: unknown): Bank {
  const fits = (asked: unknown, own: string) => [own, ''].includes(textOf(asked))
  const bank = banks.find(({ id, account }) => fits(bankId, id) && fits(accNo, account))
  if (!bank) throw new Refusal(400, 'This bank account is not yours')
  return bank
}

function productOf(value: unknown): string {
  const id = textOf(value) || TRADING
  if (id !== TRADING && id !== FUNDS) throw new Refusal(400, 'There is no such product')
  return id
}

function amountOf(value: unknown): number {
  const amount = paise(priceOf(value))
  if (!amount) throw new Refusal(400, 'The amount is missing')
  return amount
}
