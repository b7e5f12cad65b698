/*
 * Shows a client's money and moves it: balances and limits, transfers between the trading and the
 * fund product, withdrawals, and the report of past movements. The balances are worked out from
 * the ledger on each call and then shaped as limit lines, as groups of buying power or as product
 * rows. The calls that transfer or withdraw test the fixed limits first and leave the test of the
 * balance to the function that books the movement. If that function returns nothing, the client
 * gets a refusal.
 */
import type { Client } from '../../accounts/client'
import { fundLimits } from '../../accounts/entitlements'
import { clock, dayText, momentOfDay, stamp, timeText } from '../../clock'
import { isShare, paise } from '../../exchange/contract-value'
import { fundsGainOf, fundsOf, marginOfPosition, type Funds } from '../../exchange/funds'
import type { Ledger, Position } from '../../exchange/ledger'
import {
  balanceOf,
  callBack,
  FUNDS,
  moveMoney,
  productNames,
  TRADING,
  withdrawMoney,
  type Movement,
} from '../../exchange/movements'
import { locatorOf } from '../../market/instrument'
import { fieldsOf, numberOf, refusal, success, textOf } from '../gateway'
import { amountOf, bankOf, productOf } from './payments.routes'
import { trading, withDevice } from './requests'

/** One limit line: what the whole account has, and what of it trading may use. */
const line = (sDescription: string, amount = 0, sDisplayLable = '', total = amount) => ({
  sDescription,
  sDisplayLable,
  nTotal: total.toFixed(2),
  nTrading: amount.toFixed(2),
})

/**
 * The first entry that fits wins, so the order matters. The last one takes whatever is left and
 * has to stay last, or the entries after it would never be reached.
 */
const markets: readonly [name: string, holds: (position: Position) => boolean][] = [
  ['Equity Position', ({ instrument }) => isShare(instrument)],
  ['Currency Position', ({ instrument }) => locatorOf(instrument) > 100],
  ['Commodity Position', ({ instrument }) => /COM|FUTSPT|OPTFUT/.test(instrument.sInstrumentName)],
  ['Derivative Position', () => true],
]

/** The same figure for each market; every position counts once. */
function byMarket({ positions }: Ledger, figure: (position: Position) => number) {
  // Each market starts at 0, so one without positions still has its line, and the lines keep the
  // order of the table.
  const sums = new Map(markets.map(([name]) => [name, 0]))
  for (const position of positions) {
    // The last market takes any position, so the empty name is there only to satisfy the type.
    const name = markets.find(([, holds]) => holds(position))?.[0] ?? ''
    sums.set(name, (sums.get(name) ?? 0) + figure(position))
  }
  return [...sums].map(([name, amount]) => line(name, amount))
}

/**
 * The ledger keeps collateral as it is after the haircut. Dividing by this gives the whole again:
 * 80,000 for trading comes from 100,000 pledged.
 */
const AFTER_HAIRCUT = 0.8

/** The captions are what the app looks for; the positions follow under the three that are split by market. */
function limitLines(ledger: Ledger, funds: Funds) {
  const deposit = funds.opening + funds.added
  // The market lines have the same names each of the three times they appear. Only their place
  // right after the caption tells margin, booked and open profit apart, so nothing may be put
  // between them. Captions without an amount are sent as 0.00.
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
    // Trading may use pledged shares only after a haircut.
    ...['Collateral', 'DP Pledged Collateral'].map((name) =>
      line(name, ledger.collateral, '', ledger.collateral / AFTER_HAIRCUT),
    ),
    ...[
      'DP Collateral',
      'Pool Collateral',
      'SAR Collateral',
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
    ...byMarket(ledger, (position) => fundsGainOf(position).booked),
    line('MTM Profit/Loss', funds.open),
    ...byMarket(ledger, (position) => fundsGainOf(position).open),
    line('Net Available Funds', funds.available),
    line('For Allocation/Withdrawal', funds.withdrawable),
  ]
}

/** A client with collateral has a second periodicity in the trading product, which holds only that. */
const PLEDGED = '3'

type Group = [name: string, value: number, details: [string, number][]]

/**
 * A missing periodicity means trading, and so does any value other than the two tested here.
 * Withdrawn money is turned negative, because it lowers the balance it is listed under.
 */
function groupsOf(ledger: Ledger, periodicity = TRADING): Group[] {
  // One group with one detail of the same amount, for products whose balance has a single source.
  const only = (name: string, amount: number): Group[] => [['Available Balance', amount, [[name, amount]]]]
  if (periodicity === FUNDS) return only('Funds Allocated', ledger.aside)
  if (periodicity === PLEDGED) return only('Collateral', ledger.collateral)
  const funds = fundsOf(ledger)
  return [
    [
      'Available Balance',
      funds.available,
      [
        ['Opening Balance', funds.opening],
        ['Funds Added', funds.added],
        ['Funds Withdrawn', -funds.withdrawn],
        ['Credit For Sale', funds.creditForSale],
        ['Collateral', ledger.collateral],
        ['Booked Profit/Loss', funds.booked],
      ],
    ],
    ['Margin Used', funds.used, [['Positions and open orders', funds.used]]],
    ['MTM Profit/Loss', funds.open, []],
  ]
}

/**
 * Flattens the groups into one list. A group has a number from 1 and no reference, while its
 * details have the number 0 and name their group. "Funds Added" thus points to "Available
 * Balance", and a group without details is a single row.
 */
function buyingPower(groups: readonly Group[]) {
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

/**
 * The pledged periodicity is offered only under trading, and only while there is collateral.
 */
const productRows = (ledger: Ledger) =>
  [TRADING, FUNDS].map((id) => ({
    sProductId: id,
    sProductName: productNames[id],
    balanceAmount: balanceOf(ledger, id).toFixed(2),
    bDefaultProd: id === TRADING ? 1 : 0,
    periodicities: id === TRADING && ledger.collateral ? [id, PLEDGED] : [id],
  }))

/**
 * The report filters by the end of these codes, with "T" read as "L". "T" therefore finds "AL"
 * alone, and "A" finds "A" but not "AL".
 */
const kinds = { added: 'A', moved: 'AL', withdrawn: 'W' }

/**
 * A withdrawal shows its own status as it stands. The other kinds know only "1" for failed and "0"
 * for anything else.
 */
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
  // For "06-27-2025" the parts are put in order as "27-06-2025". Text of another form has no
  // match, leaves `year` undefined and is read as it was sent.
  const [, month, day, year] = /^(\d\d)-(\d\d)-(\d{4})$/.exec(textOf(value)) ?? []
  return momentOfDay(year ? `${day}-${month}-${year}` : textOf(value)) ?? open
}

function report({ ledger }: Client, body: unknown) {
  const { FromDate, ToDate, fund_type, minAmt, maxAmt } = fieldsOf(body)
  const from = dayOf(FromDate, 0)
  // A day in milliseconds is added so that movements during the last day are included. With no end
  // given, the sum remains Infinity.
  const to = dayOf(ToDate, Infinity) + 86_400_000
  // A largest amount that is missing or 0 sets no upper bound.
  const most = numberOf(maxAmt) || Infinity
  // Filtering makes a new array, so the reversal that puts the last entry first does not touch the
  // ledger.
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
    // Buying power is answered in an envelope written out by hand, with `data` nested in `data`,
    // and not through `success`.
    if (query.type === 'BP')
      return { status: 'SUCCESS', data: { data: buyingPower(groupsOf(ledger, query.periodicity)) } }
    // The entry for pledged shares is left out when there is no collateral, in line with the
    // periodicities of the product rows.
    return success([
      { id: TRADING, name: 'Normal', data: limitLines(ledger, funds) },
      { id: FUNDS, name: 'Mutual Funds', data: [line('Net Available Funds', ledger.aside)] },
      ...(ledger.collateral
        ? [
            {
              id: PLEDGED,
              name: 'Pledged shares',
              data: ['Collateral', 'Net Available Funds'].map((name) => line(name, ledger.collateral)),
            },
          ]
        : []),
    ])
  }),
  trading('GET', 'v1/getPurchasePower', (_call, { ledger }) =>
    success({ purchasePower: fundsOf(ledger).available }),
  ),
  trading('GET', 'v1/getBalanceDetails/*which', (_call, { ledger }) =>
    success({ ledgerBalance: fundsOf(ledger).available.toFixed(2) }),
  ),

  trading('GET', 'v1/fundTransferMappedProduct/:product', ({ params }) =>
    success([TRADING, FUNDS].filter((id) => id !== params.product).map((nToProductId) => ({ nToProductId }))),
  ),
  trading('POST', 'v1/fundsTransfer', ({ body }, { ledger }) => {
    const { moveFromProductID, moveToProductID, transferAmount } = withDevice(body)
    const today = ledger.movements.filter(({ kind, at }) => kind === 'moved' && dayText(at) === clock.today())
    // Transfers in either direction add to the sum, since the direction is not looked at.
    const movedToday = today.reduce((sum, { amount }) => sum + amount, 0)
    // The smaller of two limits holds: one for a single transfer and what is left of the day. With
    // 50,000 for each transfer, 100,000 for the day and 70,000 already moved, at most 30,000 can
    // follow.
    if (amountOf(transferAmount) > Math.min(fundLimits.transfer, fundLimits.dailytransferlimit - movedToday))
      return refusal('The amount is above the limit')
    const moved = moveMoney(
      ledger,
      productOf(moveFromProductID),
      productOf(moveToProductID),
      amountOf(transferAmount),
    )
    // Nothing comes back from `moveMoney` when the balance does not cover the transfer, and no
    // number can be given then.
    return moved ? success({ TxnRefNo: moved.no }) : refusal('There is not enough free balance')
  }),
  trading('POST', 'v1/fundsWithdrawal', (call, client) => {
    const { amount, productId, bankId, accNo } = withDevice(call.body)
    const bank = bankOf(client, bankId, accNo, productOf(productId))
    // Some accounts can only pay in; this is settled before the amount is looked at.
    if (bank.payInOnly) return refusal('Money cannot be paid out to this account')
    // Both the smallest and the largest withdrawal may be asked for exactly.
    if (amountOf(amount) < fundLimits.withdraw_min) return refusal('The amount is below the minimum')
    if (amountOf(amount) > fundLimits.withdraw) return refusal('The amount is more than you can withdraw')
    // Here the balance itself decides, after the fixed limits. Falling short gives the same words
    // as going over the largest withdrawal.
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
