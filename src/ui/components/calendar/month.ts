/** Days are local dates at midnight. */
export const dayOf = (date: Date) => new Date(date.getFullYear(), date.getMonth(), date.getDate())
export const isSameDay = (one: Date, other: Date) => dayOf(one).getTime() === dayOf(other).getTime()
export const isSameMonth = (one: Date, other: Date) =>
  one.getMonth() === other.getMonth() && one.getFullYear() === other.getFullYear()

/** The days of a month, with as many empty places before the first as the week, from Sunday, has days before it. */
export function monthCells(month: Date): (Date | undefined)[] {
  const [year, at] = [month.getFullYear(), month.getMonth()]
  const before = new Date(year, at, 1).getDay()
  const count = new Date(year, at + 1, 0).getDate()
  return Array.from({ length: before + count }, (_, cell) =>
    cell < before ? undefined : new Date(year, at, cell - before + 1),
  )
}

/** The same day some months on; the last of the month where it is shorter: 31 January → 29 February. */
export function monthsOn(date: Date, months: number) {
  const last = new Date(date.getFullYear(), date.getMonth() + months + 1, 0).getDate()
  return new Date(date.getFullYear(), date.getMonth() + months, Math.min(date.getDate(), last))
}
