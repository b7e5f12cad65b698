import type { Client } from '../../accounts/client'
import { clock, DAY, dayText, momentOfDay } from '../../clock'
import type { Mandate } from '../../exchange/fund-account'
import { nextNumber } from '../../exchange/numbers'
import { Refusal } from '../../http/router'
import { fieldsOf, listOf, numberOf, refusal, success, textOf } from '../gateway'
import { setting } from '../masters'
import { pdfOf } from '../pdf'
import { fundTime } from './fund-rows'
import { trading } from './requests'

const isApproved = ({ approvedAt }: Mandate) => clock.now() >= approvedAt

function rowOf(mandate: Mandate, { banks, ledger }: Client) {
  const bank = banks.find(({ id }) => id === mandate.bankId)
  const used = ledger.funds.plans
    .filter((plan) => plan.mandate === mandate.id)
    .reduce((sum, { amount }) => sum + amount, 0)
  return {
    id: mandate.id,
    mandate_id: mandate.id,
    mandate_type: mandate.type,
    amount: mandate.amount.toFixed(2),
    utilized_amount: used.toFixed(2),
    status: isApproved(mandate) ? 'APPROVED' : 'UNDER PROCESSING',
    bse_remarks: '',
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
    const { MandateType, Amount, BankId, BankAccountNo, MICRcode, EndDate } = fieldsOf(body)
    const bank = banks.find(({ id, account }) => id === BankId && account === BankAccountNo)
    const [type, amount] = [textOf(MandateType), numberOf(Amount)]
    if (!bank) return refusal('This bank account is not yours')
    if (!kinds().includes(type) || amount <= 0) return refusal('The mandate is not valid')
    const until = momentOfDay(textOf(EndDate)) ?? clock.now() + 99 * 365.25 * DAY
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
    })
    return success(undefined, { message: 'Mandate submitted' })
  }),
  trading('GET', 'v1/mutualfund/mandate/report', ({ query }, client) => {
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
