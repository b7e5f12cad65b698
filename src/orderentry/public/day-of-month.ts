/**
 * The day on which a monthly equity SIP runs, if its schedule tells one: "On 5", "5th of every month". 0 when it
 * doesn't: the "1" of "Every 1 month" is no day.
 */
export function dayOfMonth(schedule: string) {
  const numbers = schedule.match(/\d+(?!\d|\s*month)/gi) ?? []
  const day = numbers.length === 1 ? Number(numbers[0]) : 0
  return day <= 31 ? day : 0
}
