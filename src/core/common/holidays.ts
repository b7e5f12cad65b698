import type { HttpService } from '@/core/http'
import { record, rows, text } from '@/core/kinds'
import { faults, safely } from '@/core/screen/guard'
import { g } from '@/core/state'
import { twoDigits } from './names'

const nonBusinessDay = record({
  /** A day with a time behind it: "2024-03-25T00:00:00". */
  dtNonBusinessDate: text,
  sDateDescription: text,
})

export async function GetNonBusinessDays(http: typeof HttpService) {
  try {
    const reply = await http.getJson<{ status: unknown; result?: unknown }>(
      g.VirtualDirectory + g.Nontransactional,
      'v1/getNonBusinessDays',
    )
    return { ...reply, result: rows(nonBusinessDay)(reply.result) }
  } catch (error) {
    faults.report({ cls: 'CommonMethods', method: 'GetNonBusinessDays', error })
    throw error
  }
}

/** Is the date a holiday of the exchanges? The list is asked for once. */
export const GetHolidaysStatus = (date: Date, http: typeof HttpService) =>
  safely('CommonMethods', 'GetHolidaysStatus', false, async () => {
    const holidays = g.dicTrHolidayMaster
    if (!holidays.Count()) {
      const reply = await GetNonBusinessDays(http)
      for (const row of reply.status ? reply.result : []) {
        const day = row.dtNonBusinessDate.slice(0, 10)
        if (day && !holidays.ContainsKey(day)) holidays.Add(day, row.sDateDescription)
      }
    }
    return holidays.ContainsKey(
      [date.getFullYear(), twoDigits(date.getMonth() + 1), twoDigits(date.getDate())].join('-'),
    )
  })
