/*
 * Lets a signed-in client list, set, change and delete price alerts, which are held on the client
 * itself. Setting and changing go through the same reading of the body, which refuses a bad
 * condition before anything is stored. Alerts are looked up among those of the session's client,
 * so an id of somebody else's is simply not found.
 */
import type { Client } from '../accounts/client'
import { clock } from '../clock'
import { alertRecord, dropOldAlerts, isFigure, isOperator, VALUE, type Alert } from '../exchange/alerts'
import { nextNumber } from '../exchange/numbers'
import { Refusal } from '../http/router'
import { fieldsOf, listOf, numberOf, secured, success, textOf } from './gateway'
import { byMask } from './reference/reference'
import { ALERTS } from './services'
import { TENANT } from './tenant'

const alerts = `${ALERTS}${TENANT}/`

/** Names of figures come in any letter case. */
const nameOf = (value: unknown) => textOf(value).toUpperCase()

/**
 * Takes the first condition and the scrip of its first operand; the scrip of the second is not
 * looked at. The left side must be a known figure, the right side another figure or a fixed value.
 * The id is left out, so a change keeps the one the alert has.
 */
function read(body: unknown): Omit<Alert, 'id'> {
  const record = fieldsOf(body)
  const condition = fieldsOf(listOf(record.condition)[0])
  const [watched, compared] = [fieldsOf(condition.operand1), fieldsOf(condition.operand2)]
  const instrument = byMask(watched.marketsegment, watched.token)
  const operator = textOf(condition.operator)
  const names = { watched: nameOf(watched.field), compared: nameOf(compared.field) }
  if (!instrument) throw new Refusal(400, 'There is no such scrip')
  if (
    !isFigure(names.watched) ||
    !(isFigure(names.compared) || names.compared === VALUE) ||
    !isOperator(operator)
  )
    throw new Refusal(400, 'The condition is not valid')
  const value = numberOf(compared.value)
  // Between two figures the number plays no part, so zero is refused just for a fixed value.
  if (names.compared === VALUE && value <= 0) throw new Refusal(400, 'The value must be above zero')
  // Without "GTC" it is for today.
  const day = record.expiration === 'GTC' ? undefined : clock.today()
  return { instrument, ...names, operator, value, record, day, triggeredAt: 0 }
}

const idOf = (body: unknown) => textOf(fieldsOf(body).serverAlertId)

function remove(client: Client, ids: readonly string[]) {
  // Unknown ids are passed over as long as at least one matches; the 404 is for a request that
  // removes nothing.
  const kept = client.alerts.filter(({ id }) => !ids.includes(id))
  if (kept.length === client.alerts.length) throw new Refusal(404, 'There is no such alert')
  client.alerts = kept
  return success()
}

function own(client: Client, userId = ''): void {
  // Old alerts are cleared out here, when the client asks, so a list does not show them.
  dropOldAlerts(client)
  if (userId !== client.userId) throw new Refusal(403, 'These alerts are not yours')
}

export const routes = [
  secured('GET', `${alerts}v2/alerts/getUserAlerts/:user`, ({ params }, client) => {
    own(client, params.user)
    // Newest first. The mapping makes a new array, so reversing it leaves the stored order alone.
    return success(client.alerts.map(alertRecord).reverse())
  }),
  secured('POST', `${alerts}v2/alerts/setScripAlert`, ({ body }, client) => {
    if (client.guest) throw new Refusal(403, 'Guests cannot set alerts')
    // The body is read before the number is drawn, so a refused alert uses up none.
    const alert = { ...read(body), id: nextNumber('alert') }
    client.alerts.push(alert)
    return success(alertRecord(alert))
  }),
  /** A changed alert waits again. */
  secured('PUT', `${alerts}v2/alerts/setScripAlert`, ({ body }, client) => {
    const alert = client.alerts.find(({ id }) => id === idOf(body))
    if (!alert) throw new Refusal(404, 'There is no such alert')
    // A refused body throws before the assignment and leaves the alert as it was. An accepted one
    // sets triggeredAt back to 0.
    return success(alertRecord(Object.assign(alert, read(body))))
  }),
  secured('DELETE', `${alerts}v1/alerts/setScripAlert/:user/:id`, ({ params }, client) => {
    own(client, params.user)
    return remove(client, [params.id ?? ''])
  }),
  secured('POST', `${alerts}v2/alerts/deleteScripAlert`, ({ body }, client) =>
    remove(client, listOf(fieldsOf(body).data).map(idOf)),
  ),
]
