import { rows, type Kind } from '@/core/kinds'

/** Several fields of one kind. */
export const fieldsOf = <Value, const Name extends string>(kind: Kind<Value>, ...names: Name[]) =>
  Object.fromEntries(names.map((name) => [name, kind])) as Record<Name, Kind<Value>>

/** A list of lists. */
export const lists =
  <Row>(row: Kind<Row>): Kind<Row[][]> =>
  (value) =>
    (Array.isArray(value) ? value : []).map(rows(row))
