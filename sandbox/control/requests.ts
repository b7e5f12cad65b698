/*
 * Builds the routes under `/control/` and checks the fields that they receive. Bad input is thrown
 * as a `Refusal` with status 400, so an action can use the returned client or number without
 * looking again.
 */
import { clients, type Client } from '../accounts/client'
import { fieldsOf, numberOf, success, textOf } from '../gateway/gateway'
import { Refusal, type Route } from '../http/router'

export type Fields = Record<string, unknown>

/**
 * The answer goes out bare, whereas `post` wraps its result with `success`.
 */
export const get = (path: string, answer: (query: Record<string, string>) => unknown): Route => ({
  method: 'GET',
  path: `/control/${path}`,
  handle: ({ query }) => ({ json: answer(query) }),
})

export const post = (path: string, act: (fields: Fields) => unknown): Route => ({
  method: 'POST',
  path: `/control/${path}`,
  handle: ({ body }) => ({ json: success(act(fieldsOf(body))) }),
})

export function clientOf(fields: Fields): Client {
  const client = clients.find(textOf(fields.userId))
  if (!client) throw new Refusal(400, 'userId names nobody')
  return client
}

export function between(name: string, value: unknown, least: number, most: number): number {
  const number = numberOf(value)
  if (number < least || number > most) throw new Refusal(400, `${name} must lie between ${least} and ${most}`)
  return number
}

/** Fields of a record that a test may set by name, each to a value of the kind that it has. */
export function assign<T extends object>(
  record: T,
  names: readonly (keyof T & string)[],
  fields: Fields,
): void {
  // A field that was not sent keeps its value in the record.
  const given = names.filter((name) => fields[name] !== undefined)
  // Checks every given field before the first is written, so one wrong kind leaves the whole
  // record as it was. Where the record holds 5, the text "5" is refused.
  const wrong = given.find((name) => typeof fields[name] !== typeof record[name])
  if (wrong) throw new Refusal(400, `${wrong} must be a ${typeof record[wrong]}`)
  Object.assign(record, Object.fromEntries(given.map((name) => [name, fields[name]])))
}
