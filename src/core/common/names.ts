import { clsConstants } from '@/core/constants'

const months = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec']
const days = ['SUNDAY', 'MONDAY', 'TUESDAY', 'WEDNESDAY', 'THURSDAY', 'FRIDAY', 'SATURDAY']

/** 0 → "Jan". */
export const getAlphaMonth = (month: number) => months[month] ?? ''

/** "JAN" → "00". Capitals only, as expiry texts have them. */
export function getNumericMonth(month: string) {
  const index = months.findIndex((name) => name.toUpperCase() === month)
  return index < 0 ? '' : twoDigits(index)
}

/** 0 → "SUNDAY". */
export const getAlphDay = (day: number) => days[day] ?? ''

const monthTexts: Record<string, string> = {
  [clsConstants.C_V_MONTH_JAN]: clsConstants.C_S_MONTH_JAN,
  [clsConstants.C_V_MONTH_FEB]: clsConstants.C_S_MONTH_FEB,
  [clsConstants.C_V_MONTH_MARCH]: clsConstants.C_S_MONTH_MARCH,
  [clsConstants.C_V_MONTH_APRIL]: clsConstants.C_S_MONTH_APRIL,
  [clsConstants.C_V_MONTH_MAY]: clsConstants.C_S_MONTH_MAY,
  [clsConstants.C_V_MONTH_JUNE]: clsConstants.C_S_MONTH_JUNE,
  [clsConstants.C_V_MONTH_JULY]: clsConstants.C_S_MONTH_JULY,
  [clsConstants.C_V_MONTH_AUG]: clsConstants.C_S_MONTH_AUG,
  [clsConstants.C_V_MONTH_SEPT]: clsConstants.C_S_MONTH_SEPT,
  [clsConstants.C_V_MONTH_OCT]: clsConstants.C_S_MONTH_OCT,
  [clsConstants.C_V_MONTH_NOV]: clsConstants.C_S_MONTH_NOV,
  [clsConstants.C_V_MONTH_DEC]: clsConstants.C_S_MONTH_DEC,
}

/** "06" → "Jun"; what is no month comes back as it is. */
export const getMonthFormat = (month: string) => monthTexts[month] ?? month

const frequencyNames: Record<string, string> = {
  [clsConstants.C_V_MF_FREQUENCY_DAILY]: clsConstants.C_S_MF_FREQUENCY_NAME_DAILY,
  [clsConstants.C_V_MF_FREQUENCY_WEEKLY]: clsConstants.C_S_MF_FREQUENCY_NAME_WEEKLY,
  [clsConstants.C_V_MF_FREQUENCY_MONTHLY]: clsConstants.C_S_MF_FREQUENCY_NAME_MONTHLY,
  [clsConstants.C_V_MF_FREQUENCY_QUERTERLY]: clsConstants.C_S_MF_FREQUENCY_NAME_QUERTERLY,
  [clsConstants.C_V_MF_FREQUENCY_SEMIANNUALLY]: clsConstants.C_S_MF_FREQUENCY_NAME_SEMIANNUALLY,
  [clsConstants.C_V_MF_FREQUENCY_YEARLY]: clsConstants.C_S_MF_FREQUENCY_NAME_YEARLY,
}

/** How often a mutual-fund plan runs: "M" → "Monthly". */
export const getFrequencyName = (frequency: string) => frequencyNames[frequency] ?? ''

/** The ordinal ending of a day of the month: 1 → "st", 11 → "th". */
export function getNumberSuffix(day: number | string) {
  const value = Number(day)
  if (value % 100 >= 11 && value % 100 <= 13) return 'th'
  return { 1: 'st', 2: 'nd', 3: 'rd' }[value % 10] ?? 'th'
}

export const twoDigits = (value: number) => String(value).padStart(2, '0')
