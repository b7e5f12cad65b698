import type { HttpService } from '@/core/http'
import { faults, safely } from '@/core/screen/guard'
import { g } from '@/core/state'
import { twoDigits } from './names'

interface NonBusinessDays {
  status: unknown
  /** The date is a day with a time behind it: "2024-03-25T00:00:00". */
  result: { dtNonBusinessDate: string; sDateDescription: string }[]
}

export async function GetNonBusinessDays(http: typeof HttpService) {
  try {
    return await http.getJson<NonBusinessDays>(
      g.VirtualDirectory + g.Nontransactional,
      'v1/getNonBusinessDays',
    )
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
        if (!holidays.ContainsKey(day)) holidays.Add(day, row.sDateDescription)
      }
    }
    return holidays.ContainsKey(
      [date.getFullYear(), twoDigits(date.getMonth() + 1), twoDigits(date.getDate())].join('-'),
    )
  })
