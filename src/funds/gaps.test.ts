// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import type { LimitLine, ProductFundsRow } from '@/services'
import { fundsTransaction, limitLine, periodicityFunds, productFunds } from '@/services/records/funds'
import { withGaps } from '@/services/testing/gaps'
import { saysNoMore } from '@/services/testing/less'
import { limitSections, limitTotals } from './details/sections'
import { FundsmainPage } from './home/fundsmain.page'
import { summaryOf } from './home/summary'
import { account, fakeFunds, line, product, success } from './testing/fake-funds'
import {
  canCancel,
  colourOf,
  detailsOf,
  signedAmountOf,
  statusOf,
  titleOf,
  toRow,
} from './transactions/transaction'
import { FundswithdrawPage } from './withdraw/fundswithdraw.page'

// A gateway that leaves something out may take a text, a figure or a button away. It never changes one.

let funds: ReturnType<typeof fakeFunds>
beforeEach(() => void (funds = fakeFunds()))

/**
 * Shown texts by name; undefined or "" means that nothing is shown.
 */
type Texts = Record<string, string | undefined>

/**
 * A text that is gone passes. One that remains must say no more than its counterpart in `whole`,
 * and a name that `whole` lacks is compared with "".
 */
function faultsIn(gap: string, texts: Texts, whole: Texts) {
  const odd = Object.entries(texts).filter(([name, text]) => text && !saysNoMore(text, whole[name] ?? ''))
  return odd.map(([name, text]) => `${gap}: ${name} is "${text}", not "${whole[name]}"`)
}

/**
 * Used three times below, in the order in which the sections read them: 11 is margin, 12 booked
 * profit and 13 mark-to-market profit.
 */
const position = (amount: string) => line('Equity Position', '0', amount)
/**
 * The amounts differ from one another, so a figure taken from the wrong line shows up as a changed
 * text.
 */
const lines = [
  line('Net Available Funds', '7000', '1'),
  line('Total Utilization', '300', '2'),
  line('Deposit', '3', '6000'),
  line('Collateral', '4', '2500'),
  line('Cash Deposit', '5', '5500'),
  line('Limit Utilization', '800', '6'),
  position('11'),
  position('12'),
  position('13'),
  line('Multiplier', '0', '4'),
]

test('limits', () => {
  const textsOf = (rows: LimitLine[]) => {
    // Names carry their section because "Equity Position" occurs in three of them, and
    // `Object.fromEntries` would keep only the last.
    const figures = limitSections(rows).flatMap((section) => [
      { ...section, label: `section ${section.label}` },
      ...section.lines.map(({ label, value }) => ({ label: `${section.label} ${label}`, value })),
    ])
    const all = [...figures, ...limitTotals(rows), ...summaryOf(rows)]
    return Object.fromEntries(all.map(({ label, value }) => [label, value]))
  }
  const whole = textsOf(lines)
  // One line at a time gets a gap; `with` copies the list, so the other lines stay whole.
  const faults = lines.flatMap((one, at) =>
    withGaps(one).flatMap(([gap, odd]) =>
      faultsIn(`${one.sDescription}, ${gap}`, textsOf(lines.with(at, limitLine(odd))), whole),
    ),
  )
  expect(faults).toEqual([])
})

test('products, and a withdrawal from one', async () => {
  const send = funds.fake('withdrawFunds')
  const other = product('2', '500', ['2'])
  funds.accounts.mockResolvedValue(success([account('1111', { bDefault: true })]))
  funds.periodicities.mockResolvedValue(success([periodicityFunds({ id: 1, name: 'Normal', data: lines })]))

  async function textsOf(row: ProductFundsRow): Promise<Texts> {
    // A new user of the same class for each round, so that nothing kept on the login's user object
    // carries over from the round before.
    g.User = Object.assign(new (g.User.constructor as new () => typeof g.User)(), { userId: 'U1' })
    funds.products.mockResolvedValue(success([row, other]))
    const home = make(FundsmainPage)
    await home.onWillEnter()
    const { sProductId } = home.selProduct!
    const form = make(FundswithdrawPage)
    await form.onCreate()
    form.addAmount = '100'
    // Without this, a form that can't submit would be credited with the preceding round's request.
    // Now `lastCall` is undefined, which counts as a button taken away.
    send.mockClear()
    if (form.canSubmit) await form.requestForWithdrawal()
    const cards = home.products.map((one) => [`card ${one.sProductId}`, one.balanceAmountDisplay])
    return {
      ...Object.fromEntries(sProductId ? cards : []),
      [`available of ${sProductId || row.sProductName}`]: home.totals.available,
      [`sent for ${form.product.selected?.sProductId}`]: JSON.stringify(send.mock.lastCall),
    }
  }
  const row = product('1', '1000.30', ['1'])
  // Both products are recorded as the chosen one. If a gap makes a page go over to product 2, its
  // texts are then compared with the right ones for product 2. Names found in both rounds keep the
  // value of the second.
  const whole = { ...(await textsOf(other)), ...(await textsOf(row)) }
  // A row that has lost its id is listed under its name, but its amount must still agree with that
  // of product 1.
  whole[`available of ${row.sProductName}`] = whole['available of 1']
  // Proves that the complete row does lead to a request; otherwise the comparison of what was sent
  // would have nothing to compare with.
  expect(whole['sent for 1']).toContain('"amount":"100"')
  const faults: string[] = []
  // The rounds run one after another because they share `g.User` and the mocked replies.
  for (const [gap, odd] of withGaps(row))
    faults.push(...faultsIn(gap, await textsOf(productFunds(odd)), whole))
  expect(faults).toEqual([])
})

test.each([
  { type: 'W', Status: 'PENDING' },
  { type: 'A', Status: '1' },
  { type: 'AL', Status: '0' },
])('a movement of the type $type', (kind) => {
  const today = new Date().toISOString().slice(0, 10)
  const record = {
    ...kind,
    DateTime: `${today}T00:00:00`,
    DispDateTime: '27 Jun 2025',
    nAmount: '2000.5',
    nTxnRefNo: 71,
    sProductId: '1',
    sProductName: 'Trading',
    sFromProductName: 'Savings',
    sBankName: 'HDFC',
    sBankRefNo: 'R9',
  }
  const textsOf = (movement: object): Texts => {
    const row = toRow(fundsTransaction(movement), 0)
    const { sProductId, nAmount, nTxnRefNo } = row
    const details = detailsOf(row).map(({ label, value }) => [label, value])
    // The plain class `color-text` becomes "", so falling back to it counts as a colour taken
    // away. The cancel entry holds product, amount and reference, so a button that stays while one
    // of them differs is noticed.
    return {
      ...Object.fromEntries(details),
      title: titleOf(row),
      amount: signedAmountOf(row),
      colour: colourOf(row)?.replace('color-text', ''),
      status: statusOf(row)?.text,
      cancels: canCancel(row) ? JSON.stringify([sProductId, nAmount, nTxnRefNo]) : '',
    }
  }
  const whole = textsOf(record)
  // A transfer may name its product as "To Product" when complete and as "Product" with a gap;
  // both must show the same name.
  whole.Product ??= whole['To Product']
  expect(withGaps(record).flatMap(([gap, odd]) => faultsIn(gap, textsOf(odd), whole))).toEqual([])
})
