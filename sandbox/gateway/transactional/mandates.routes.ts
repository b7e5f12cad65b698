/*
 * Serves the bank mandates that fund plans draw on: listing them, telling which kinds can be
 * chosen, registering a new one and printing one as a PDF. Registration appends a record that
 * already holds the moment of its approval; the status is then worked out from the clock at each
 * read, so no later step has to approve it. The list and the PDF both go through rowOf and so show
 * the same figures.
 */
import type { Client } from '../../accounts/client'
import { clock, DAY, dayText, momentOfDay } from '../../clock'
import { isWaiting, type Mandate } from '../../exchange/fund-account'
import { nextNumber } from '../../exchange/numbers'
import { Refusal } from '../../http/router'
import { fieldsOf, listOf, numberOf, refusal, success, textOf } from '../gateway'
import { setting } from '../masters'
import { pdfOf } from '../pdf'
import { fundTime } from './fund-rows'
import { trading } from './requests'

/**
 * A refusal wins over the time, so a refused mandate does not count as approved however long ago
 * approvedAt passed.
 */
export const isApproved = ({ approvedAt, refusal }: Mandate): boolean => !refusal && clock.now() >= approvedAt

/** What running plans may take each time. */
export const usedOf = ({ id }: Mandate, { ledger }: Client): number =>
  ledger.funds.plans
    .filter((plan) => plan.mandate === id && isWaiting(plan))
    .reduce((sum, { amount }) => sum + amount, 0)

/**
 * The bank's name and code come from the client's present banks and are empty when the bank is not
 * among them; the account number is the one stored at registration.
 */
function rowOf(mandate: Mandate, client: Client) {
  const bank = client.banks.find(({ id }) => id === mandate.bankId)
  return {
    id: mandate.id,
    mandate_id: mandate.id,
    mandate_type: mandate.type,
    amount: mandate.amount.toFixed(2),
    utilized_amount: usedOf(mandate, client).toFixed(2),
    // A refused one has no status, and the reason behind a colon.
    status: mandate.refusal ? '' : isApproved(mandate) ? 'APPROVED' : 'UNDER PROCESSING',
    bse_remarks: mandate.refusal && `REJECTED:${mandate.refusal}`,
    start_date: dayText(mandate.from),
    end_date: mandate.until,
    bank_name: bank?.name ?? '',
    account_no: mandate.account,
    account_type: 'SB',
    ifsc_code: bank?.ifsc ?? '',
    micr_code: mandate.micr,
    modified_date_time: fundTime(mandate.from),
  }
}

/** The kinds that the settings offer. */
const kinds = () =>
  listOf(JSON.parse(setting('APP_MF_MANDATETYPE') || '[]')).map((one) => textOf(fieldsOf(one).mandateValue))

/**
 * The list is reversed because registration appends, which puts the newest mandate first.
 */
export const routes = [
  /** Status 1 asks for those that can be used, 0 for all. */
  trading('GET', 'v1/mutualfund/master/mandate', ({ query }, client) =>
    success(
      client.ledger.funds.mandates
        .filter((mandate) => query.MandateStatus !== '1' || isApproved(mandate))
        .filter(({ id }) => !query.MandateId || id === query.MandateId)
        .map((mandate) => rowOf(mandate, client))
        .reverse(),
    ),
  ),
  trading('GET', 'v1/mutualfund/mandate/configuration', () =>
    success(kinds().map((mandate_type) => ({ mandate_type }))),
  ),
  trading('POST', 'v1/mutualfund/mandate/register', ({ body }, { ledger, banks }) => {
    const { MandateType, Amount, BankId, BankAccountNo, MICRcode, UntilCancel, EndDate } = fieldsOf(body)
    // The id and the account number have to match the same bank of this client.
    const bank = banks.find(({ id, account }) => id === BankId && account === BankAccountNo)
    const [type, amount] = [textOf(MandateType), numberOf(Amount)]
    if (!bank) return refusal('This bank account is not yours')
    if (!kinds().includes(type) || amount <= 0) return refusal('The mandate is not valid')
    // Anything but 'N' counts as running until cancelled and gets an end 99 years of 365.25 days
    // away.
    const until = UntilCancel === 'N' ? momentOfDay(textOf(EndDate)) : clock.now() + 99 * 365.25 * DAY
    if (!until || until <= clock.now()) return refusal('Please choose an end date')
    // DAY / 1440 is one minute, so a mandate of type E turns approved a minute from now and one of
    // another type after three days.
    ledger.funds.mandates.push({
      id: nextNumber('fund'),
      type,
      amount,
      bankId: bank.id,
      account: bank.account,
      micr: textOf(MICRcode),
      from: clock.now(),
      until: dayText(until),
      // Online it takes minutes, on paper days.
      approvedAt: clock.now() + (type === 'E' ? DAY / 1440 : 3 * DAY),
      refusal: '',
    })
    return success(undefined, { message: 'Mandate submitted' })
  }),
  trading('GET', 'v1/mutualfund/mandate/report', ({ query }, client) => {
    // The search covers this client's ledger alone, so the id of another client's mandate ends in
    // the same 404 as an unknown one.
    const mandate = client.ledger.funds.mandates.find(({ id }) => id === query.mandate_id)
    if (!mandate) throw new Refusal(404, 'There is no such mandate')
    const { bank_name, account_no, amount, end_date } = rowOf(mandate, client)
    return success(
      pdfOf([
        `Mandate ${mandate.id}`,
        `${client.name} allows the broker to take up to Rs. ${amount}`,
        `from the account ${account_no} with ${bank_name} until ${end_date}.`,
      ]).toString('base64'),
    )
  }),
]
