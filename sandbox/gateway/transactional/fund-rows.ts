/*
 * Shapes schemes, orders, plans and holdings into the rows that fund calls answer with. The rows
 * are built in layers: a scheme's names are the base, prices are added on top, and orders and
 * plans share a common part before each adds its own fields. Valuation runs through one function
 * for a single holding as well as for many, so rows and totals are reckoned alike. The terms of
 * plans and the largest purchase are also what the order checks go by, so a change here alters
 * both what is shown and what is accepted.
 */
import {
  C_S_MF_TRANSMODE_BOTH_VALUE,
  C_S_MF_TRANSMODE_DEMAT_VALUE,
  C_V_MF_FREQUENCY_DAILY,
  C_V_MF_FREQUENCY_MONTHLY,
  C_V_MF_FREQUENCY_QUERTERLY,
  C_V_MF_FREQUENCY_SEMIANNUALLY,
  C_V_MF_FREQUENCY_YEARLY,
} from '@/core/constants/mutual-funds'
import { clock, DAY, dayText, indianTime, timeText } from '../../clock'
import { pastDays } from '../../corporate/activity'
import {
  allowedFor,
  navAt,
  navDay,
  navOf,
  optionNames,
  type Offer,
  type Scheme,
} from '../../corporate/schemes'
import { paise } from '../../exchange/contract-value'
import {
  blockedUnits,
  isWaiting,
  type FundHolding,
  type FundOrder,
  type FundPlan,
} from '../../exchange/fund-account'
import type { Ledger } from '../../exchange/ledger'

/** The exchange on which funds are ordered. */
const EXCHANGE = 3
/**
 * In rupees. It is shown with each scheme and is also the default upper bound when a purchase is
 * checked.
 */
export const LARGEST_PURCHASE = 10_000_000

/** Fund calls write India's time as if it were that of Greenwich. */
export const fundTime = (moment: number): string => `${dayText(moment)}T${timeText(moment)}.000Z`

/**
 * Spread first into larger rows, so a field written after it wins; offers replace the scheme code
 * that way.
 */
const named = (scheme: Scheme) => ({
  scheme_code: scheme.code,
  text_scheme_code: scheme.textCode,
  scheme_name: scheme.name,
  scheme_type: scheme.type,
  amc_code: scheme.house.code,
  amc_name: scheme.house.name,
  option_code: scheme.option,
  option_name: optionNames[scheme.option],
  exchange_code: EXCHANGE,
  isin: scheme.isin,
})

export const priced = (scheme: Scheme) => ({
  ...named(scheme),
  nav: navOf(scheme),
  nav_date: dayText(navDay()),
  min_purchase_amount_for_new_investors: scheme.minimum,
})

/**
 * A scheme with more than one mode shows the single value that stands for both; otherwise its
 * `modes` are passed on unchanged.
 */
const modeOf = (scheme: Scheme) => {
  const { modes } = allowedFor(scheme)
  return modes.length > 1 ? C_S_MF_TRANSMODE_BOTH_VALUE : modes
}

/**
 * Buying and redeeming are flagged with 1 and 0, the plan and switch flags with "Y" and "N". The
 * cut-off times are Indian time in spite of the "Z", and liquid schemes close earlier for
 * purchases.
 */
export const schemeRow = (scheme: Scheme) => ({
  ...priced(scheme),
  ...Object.fromEntries(
    ['purchase_transaction_mode', 'redemption_transaction_mode'].map((name) => [name, modeOf(scheme)]),
  ),
  purchase_allowed: allowedFor(scheme).purchase ? 1 : 0,
  redemption_allowed: allowedFor(scheme).redemption ? 1 : 0,
  // Nobody can plan with a fund that is not there yet.
  ...Object.fromEntries(
    ['sip_flag', 'stp_flag', 'swp_flag', 'switch_flag'].map((flag) => [
      flag,
      allowedFor(scheme).plans ? 'Y' : 'N',
    ]),
  ),
  minimum_purchase_amount: scheme.minimum,
  maximum_purchase_amount: LARGEST_PURCHASE,
  purchase_amount_multiplier: 1,
  additional_purchase_amount_multiple: 100,
  min_redeem_amount: 500,
  max_redeem_amount: 10_000_000,
  redeem_multiples_amount: 1,
  min_redeem_units: 0.001,
  maximum_redemption_qty: 1_000_000,
  redeem_multiples_units: 0.001,
  purchase_cut_off_time: `${clock.today()}T${scheme.type === 'LIQUID' ? '13:30' : '15:00'}:00.000Z`,
  redeem_cut_off_time: `${clock.today()}T15:00:00.000Z`,
})

export const offerRow = ({ scheme, from, to }: Offer) => ({
  ...named(scheme),
  // Offers go by the code that analytics use.
  scheme_code: scheme.textCode,
  min_purchase_amount_for_new_investors: scheme.minimum,
  launch_date: dayText(from),
  end_date: dayText(to),
})

/** The days of the coming weeks on which a plan may start. */
function startDays(): string[] {
  // Runs from 2 to 41 days ahead. Forty days in a row are longer than any month, so each of the
  // six days below turns up at least once.
  const days = Array.from({ length: 40 }, (_, i) => clock.now() + (i + 2) * DAY)
  // The day of the month is taken in Indian time, as a moment late in the evening elsewhere may
  // already belong to the next day there.
  return days.filter((day) => [1, 5, 10, 15, 20, 25].includes(indianTime(day).day)).map(dayText)
}

/**
 * The columns are frequency, fewest and most instalments, and smallest amount. That amount is
 * raised to half the scheme's minimum: with a minimum of 5,000, a monthly plan needs 2,500 and not
 * 500. The start days are joined with "|" and taken apart at the same sign when a plan is checked,
 * so the two places must agree.
 */
export const planTerms = ({ code, minimum }: Scheme) =>
  (
    [
      [C_V_MF_FREQUENCY_DAILY, 20, 500, 100],
      [C_V_MF_FREQUENCY_MONTHLY, 6, 360, 500],
      [C_V_MF_FREQUENCY_QUERTERLY, 4, 120, 1500],
      [C_V_MF_FREQUENCY_SEMIANNUALLY, 4, 60, 3000],
      [C_V_MF_FREQUENCY_YEARLY, 2, 30, 5000],
    ] as const
  ).map(([sip_freq, least, most, amount]) => ({
    scheme_code: code,
    sip_freq,
    sip_start_date: startDays().join('|'),
    sip_min_dues: least,
    sip_max_dues: most,
    sip_min_amount: Math.max(amount, minimum / 2),
    sip_max_amount: 1_000_000,
    multiplier_amount: 1,
    minimum_gap: 28,
    maximum_gap: 60,
    transaction_mode: '',
  }))

const common = (order: FundOrder | FundPlan) => ({
  ...named(order.scheme),
  transaction_number: order.no,
  transaction_type: order.kind,
  // Spelled so.
  transation_mode: order.mode,
  order_status: order.state,
  client_account_number: order.folio,
  transaction_req_time: fundTime(order.placedAt),
  last_modified_date: fundTime(order.changedAt),
  error_string: order.reason,
  remarks: '',
})

/**
 * An order that has no NAV of its own yet shows the present one of its scheme. The page is an
 * empty string when nothing is to be paid.
 */
export const orderRow = (order: FundOrder, paymentPage: string) => ({
  ...common(order),
  sip_registration_number: '0',
  app_amount: order.amount,
  app_units: order.units,
  nav: order.nav || navOf(order.scheme),
  term_all_units: order.allUnits ? 1 : 0,
  pg_exchange_url: paymentPage,
})

/** `book` is "C" in the list of current plans, "H" in that of the past. */
export const planRow = (plan: FundPlan, book = 'C') => ({
  ...common(plan),
  sip_registration_number: plan.registration,
  app_amount: plan.amount,
  app_units: plan.units,
  nav: navOf(plan.scheme),
  installment_amount: plan.amount,
  installment_unit: plan.units,
  frequency: plan.frequency,
  next_transaction_date: `${plan.next}T00:00:00.000Z`,
  orderBookType: book,
  pg_exchange_url: '',
})

/**
 * Today's gain is the present value less the same units at the earlier day's NAV: 100 units that
 * went from 20.00 to 20.50 are worth 2,050 and gained 50.
 */
function valueOf({ scheme, units, cost }: FundHolding) {
  const market = paise(units * navOf(scheme))
  // The second of the past days is the one compared with; if there is none, the present moment
  // takes its place.
  const [, dayBefore = clock.now()] = pastDays(2)
  return { market, cost, today: paise(market - units * navAt(scheme, dayBefore)) }
}

/**
 * Adds up numbers and turns them into text only at the end, so rounding to two places happens once
 * for each total.
 */
export function totalOf(holdings: readonly FundHolding[]) {
  const total = { market: 0, cost: 0, today: 0 }
  for (const value of holdings.map(valueOf)) {
    total.market += value.market
    total.cost += value.cost
    total.today += value.today
  }
  // A cost of 1,000 and a value of 1,100 give a gain of 100 and "10.00" percent. With no cost, as
  // for an empty list, the percentage is 0 and nothing is divided by zero.
  const gain = total.market - total.cost
  return {
    market_value: total.market.toFixed(2),
    investment_value: total.cost.toFixed(2),
    overall_gain_loss: gain.toFixed(2),
    day_gain_loss: total.today.toFixed(2),
    percentage: (total.cost ? (100 * gain) / total.cost : 0).toFixed(2),
  }
}

export function holdingRow(ledger: Ledger, holding: FundHolding) {
  const { scheme, folio, mode, units } = holding
  // The first waiting plan for the scheme is taken, whatever its folio. Without one, the spread of
  // `plan` below adds no fields and the flag is "N".
  const plan = ledger.funds.plans.find((one) => one.scheme.code === scheme.code && isWaiting(one))
  const blocked = blockedUnits(ledger, holding)
  // Blocked units are shown under one of two names, depending on the mode of the holding; the
  // other name gets 0.
  const isDemat = mode === C_S_MF_TRANSMODE_DEMAT_VALUE
  return {
    ...priced(scheme),
    client_account_no: folio,
    transaction_mode: mode,
    actual_units: units,
    total_unit: units,
    demat_blocked_units: isDemat ? blocked : 0,
    physical_blocked_units: isDemat ? 0 : blocked,
    ...totalOf([holding]),
    transaction_type: plan?.kind ?? '',
    ...(plan && {
      amount: plan.amount,
      frequency: plan.frequency,
      next_transaction_date: plan.next,
      start_date: dayText(plan.placedAt),
      end_date: '',
      mandate_id: plan.mandate,
    }),
    sip_flag: plan ? 'Y' : 'N',
  }
}
