import { CamelCasePipe } from '@/core/widgets'
import { scripInfoText } from '@/exchange/orders/wording'
import type { EQSIPRequest } from '@/services'
import { FormattedEqsipDatePipe, NumberSuffixPipe } from '../ticket/pipes'
import { storedAmount, takesDate, takesDay } from './plan'

export type SipRequest = Omit<EQSIPRequest, 'ltp'>

/** The rows of the confirmation. They are read from the request, so they show what is sent. */
export function summaryLines(request: SipRequest, start: Date) {
  const { frequency_type: frequency, frequency_specific_date: date, ...plan } = request.frequency_details
  const lines = {
    'Product Type': 'SIP (Invest Regularly)',
    [request.invested_by === 'QUANTITY' ? 'Quantity' : 'Value']: storedAmount(request.quantity_or_value),
    Price: 'Market',
    'No of Installments': String(plan.no_of_installments),
    'Cap Price': storedAmount(request.cap_price),
    Frequency: CamelCasePipe(frequency),
    Date:
      takesDate(frequency) &&
      `${date}${NumberSuffixPipe(date)}${frequency === 'MONTHLY' ? ' for every month' : ''}`,
    Day: takesDay(frequency) && `Every ${CamelCasePipe(plan.frequency_days)}`,
    'Starting Date': FormattedEqsipDatePipe(start),
  }
  return Object.entries(lines).flatMap(([text, value]) => (value ? [{ text, value }] : []))
}

const rhythms: Record<string, string> = { DAILY: 'daily', WEEKLY: 'every week', FORTHNIGHTLY: 'forthnightly' }

export function resultSentence(request: SipRequest) {
  if (request.sip_id) return 'Order Modified Successfully!'
  const { frequency_type, no_of_installments } = request.frequency_details
  const size = `${storedAmount(request.quantity_or_value)} ${CamelCasePipe(request.invested_by)}`
  const cap = storedAmount(request.cap_price)
  return (
    `You have placed an Equity SIP order to ${request.transaction_type} ${size} ` +
    `share(s) of ${scripInfoText(request.scrip_info)} ${rhythms[frequency_type] ?? 'every month'} ` +
    `for ${no_of_installments} installments${cap && ` at Cap Price ${cap}`}`
  )
}
