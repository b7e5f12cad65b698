/** True for a day of the calendar since 1900, written DD/MM/YYYY. */
export function isBirthDate(text: string) {
  const [, day, month, year] = /^(\d\d)\/(\d\d)\/(\d{4})$/.exec(text)?.map(Number) ?? []
  if (!day || !month || !year || year < 1900) return false
  const date = new Date(Date.UTC(year, month - 1, day))
  return date.getUTCMonth() === month - 1 && date.getUTCDate() === day
}
