/*
 * Serves the plans that buy or sell shares in instalments: their terms, their list and details,
 * and the calls that place, change, pause or end them. A posted plan becomes a checked draft,
 * measured against the same table of frequencies that the phone is given as terms. Without a
 * number the draft goes to orderSip; with one it overwrites that SIP in place. A SIP that is
 * deactivated or completed takes no further change.
 */
import type { Client } from '../../accounts/client'
import { momentOfDay } from '../../clock'
import { orderSip, weekdays, type Sip, type SipDraft } from '../../exchange/sips'
import { Refusal } from '../../http/router'
import { segments } from '../../market/segments'
import { fieldsOf, numberOf, refusal, success, textOf } from '../gateway'
import { page, sipRow } from './order-rows'
import { instrumentOf, priceOf, quantityOf, sideOf, trading, withDevice } from './requests'

/**
 * Dates stop at 28 because every month has that day.
 */
const dates = Array.from({ length: 28 }, (_, i) => i + 1)
/**
 * The keys are compared letter for letter with what the phone sends, so their spelling is part of
 * the interface. Fortnightly plans may start from 1 to 14, which keeps the date two weeks later at
 * 28 or below.
 */
const frequencies = {
  DAILY: { installment_min: 5, installment_max: 250 },
  WEEKLY: { installment_min: 4, installment_max: 104, specific_week_days: weekdays.slice(1, 6) },
  FORTHNIGHTLY: { installment_min: 4, installment_max: 52, specific_dates: dates.slice(0, 14) },
  MONTHLY: { installment_min: 3, installment_max: 60, specific_dates: dates },
}

function draftOf(value: unknown): SipDraft {
  const body = withDevice(value)
  const plan = fieldsOf(body.frequency_details)
  // Searching the list of keys, not indexing the table with the raw value, keeps words such as
  // 'constructor' from passing as a frequency.
  const frequency = (Object.keys(frequencies) as Sip['frequency'][]).find(
    (name) => name === plan.frequency_type,
  )
  const instalments = quantityOf(plan.no_of_installments)
  const start = textOf(plan.frequency_start_date)
  // The pattern checks only the shape, which 99-99-9999 also has, so the text must yield a moment
  // as well.
  if (!frequency || !/^\d\d-\d\d-\d{4}$/.test(start) || !momentOfDay(start))
    throw new Refusal(400, 'frequency_details is not valid')
  const { installment_min, installment_max } = frequencies[frequency]
  // Both limits are included: a daily plan of 5 instalments passes and one of 4 is refused.
  if (instalments < installment_min || instalments > installment_max)
    throw new Refusal(400, `no_of_installments must lie between ${installment_min} and ${installment_max}`)
  // The size is read as an amount of money for VALUE and as a whole number of at least 1
  // otherwise. Without a date of its own the plan takes the day of its start, so '28-06-2025'
  // gives 28.
  return {
    instrument: instrumentOf(body.scrip_info),
    side: sideOf(body.transaction_type),
    by: body.invested_by === 'VALUE' ? 'VALUE' : 'QUANTITY',
    size: (body.invested_by === 'VALUE' ? priceOf : quantityOf)(body.quantity_or_value),
    capPrice: priceOf(body.cap_price),
    frequency,
    weekday: textOf(plan.frequency_days).toUpperCase(),
    start,
    date: numberOf(plan.frequency_specific_date) || Number(start.slice(0, 2)),
    instalments,
  }
}

/**
 * The search stays within the ledger of this client, so the number of somebody else's SIP gets the
 * same 404 as an unknown one.
 */
function find({ ledger }: Client, id = ''): Sip {
  const sip = ledger.sips.find((one) => one.id === id)
  if (!sip) throw new Refusal(404, `There is no SIP ${id}`)
  return sip
}

/**
 * A stopped SIP still counts as active, which is why it can be changed or set running again.
 */
const isActive = ({ status }: Sip) => status !== 'DEACTIVATED' && status !== 'COMPLETED'

/** A cancellation names no new status. */
function nextStatus(wanted = ''): Sip['status'] {
  if (wanted === '' || wanted === 'DEACTIVATED') return 'DEACTIVATED'
  return wanted === 'STOPPED' || wanted === 'PAUSED' ? 'STOPPED' : 'RUNNING'
}

export const routes = [
  trading('GET', 'v1/eqsipSettingDetails', (_call, { sipSides }) =>
    success({ allowed_transaction_type: sipSides, eqsip_min_amount: 500, frequency_details: frequencies }),
  ),
  trading('GET', 'v1/eqsipScripMaster', () =>
    success({
      allowed_series: [
        { exchange: segments.nse.api, series: 'EQ' },
        { exchange: segments.bse.api, series: 'A' },
      ],
      allowed_scripts: [],
    }),
  ),
  trading('GET', 'v1/eqsipOrders', ({ query }, { ledger }) => {
    const { rows, metadata } = page(query, ledger.sips, isActive)
    return success(rows.map(sipRow), { metadata })
  }),
  trading('GET', 'v1/eqsipOrderDetails/:id', ({ params }, client) =>
    success(sipRow(find(client, params.id))),
  ),
  /** With the number of a SIP that one is changed. */
  trading('POST', 'v1/orders/eqsip', ({ body }, client) => {
    const draft = draftOf(body)
    const id = textOf(fieldsOf(body).sip_id)
    if (!client.sipSides.includes(draft.side)) return refusal('A SIP cannot be placed on this side')
    if (id && !isActive(find(client, id))) return refusal('This SIP has ended')
    // The draft carries neither number nor status, so a changed SIP keeps both.
    const sip = id ? Object.assign(find(client, id), draft) : orderSip(client, draft)
    return success({ orderId: sip.id, clientOrderNumber: sip.id })
  }),
  trading('PUT', 'v1/orders/eqsip/:id/*details', ({ params, query }, client) => {
    const sip = find(client, params.id)
    if (!isActive(sip)) return refusal('This SIP has ended')
    sip.status = nextStatus(query.newStatusId)
    return success({ orderId: sip.id })
  }),
]
