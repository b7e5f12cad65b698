import { clsConstants as c } from '@/core/constants'
import type { HttpService } from '@/core/http'
import { faults, safely } from '@/core/screen/guard'
import { settings } from '@/core/settings'
import { indianNow } from '@/platform/indian-time'
import { GetHolidaysStatus } from './holidays'
import { getAlphDay } from './names'

export interface DowntimeAnswer {
  IsDownTime: boolean
  PGDowntimeMsg: string
}

interface Rule {
  when: string
  windows: [string, string]
  message: string
  /** Shown on a day that is down as a whole, when there is one of its own. */
  dayMessage?: string
}

/** Whether money can be added ("FA") or withdrawn ("FW") now, and what to tell the client if not. */
export async function GetPGDownTime(http: typeof HttpService, mode: string): Promise<DowntimeAnswer> {
  const rule = ruleFor(mode)
  const up = { IsDownTime: false, PGDowntimeMsg: '' }
  try {
    const down = await stateOf(rule, http)
    if (!down) return up
    const holiday = down === 'day' && rule.dayMessage !== undefined
    return { IsDownTime: true, PGDowntimeMsg: holiday ? rule.dayMessage! : withWindows(rule) }
  } catch (error) {
    faults.report({ cls: 'CommonMethods', method: 'GetPGDownTime', error })
    return {
      ...up,
      PGDowntimeMsg: 'Error occured while processing your Request,Kindly Contact the Administrator.',
    }
  }
}

function ruleFor(mode: string): Rule {
  const setting = settings.paymentDowntime
  const read = (key: keyof typeof setting) => setting[key] ?? ''
  const withdrawal = read('PGW_DOWNTIME_WHEN')
  if (mode === 'FW' && withdrawal && withdrawal !== c.C_S_USE_PG)
    return {
      when: withdrawal,
      windows: [read('PGW_DOWNTIME_1'), read('PGW_DOWNTIME_2')],
      message: read('PGW_DOWNTIME_MESSAGE'),
      dayMessage: read('PGW_DOWNTIME_HOLIDAY_MESSAGE'),
    }
  return {
    when: read('PG_DOWNTIME_WHEN'),
    windows: [read('PG_DOWNTIME_1'), read('PG_DOWNTIME_2')],
    message: read('PG_DOWNTIME_MESSAGE'),
  }
}

async function stateOf(
  { when, windows }: Rule,
  http: typeof HttpService,
): Promise<'day' | 'window' | undefined> {
  const today = indianNow()
  const weekend: string[] = [c.C_S_DAY_SATURDAY, c.C_S_DAY_SUNDAY]
  const wholeDay = {
    [c.C_S_PG_DOWNTIME_WHEN_ALL_DAYS]: () => false,
    [c.C_S_PG_DOWNTIME_WHEN_All_WEEKDAYS]: () => weekend.includes(getAlphDay(today.getDay())),
    [c.C_S_PG_DOWNTIME_WHEN_EXCLUDING_EQ_HOLIDAYS]: () => GetHolidaysStatus(today, http),
  }[when]
  if (!wholeDay) return undefined
  if (await wholeDay()) return 'day'
  return windows.some(CheckPGDownTime) ? 'window' : undefined
}

const withWindows = ({ message, windows: [first, second] }: Rule) =>
  message
    .replace('{0}', () => first || second)
    .replace('{1}', second ? '&' : '')
    .replace('{2}', () => second)

/** Is it now, in India, within "HH:mm-HH:mm"? A window can't cross midnight. */
export const CheckPGDownTime = (window: string) =>
  safely('CommonMethods', 'CheckPGDownTime', false, () => {
    const [from, to] = window.split('-')
    if (!from || !to) return false
    const now = new Date(Date.now() + 19_800_000).toISOString().slice(11, 16)
    return now >= from.trim() && now <= to.trim()
  })
