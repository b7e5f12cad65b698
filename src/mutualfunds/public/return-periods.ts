import type { SchemePerformance } from '@/services'

/** The periods whose return a scheme shows. */
export const periods = [
  { value: '1m', text: '1M', field: 'one_month' },
  { value: '6m', text: '6M', field: 'six_month' },
  { value: '1y', text: '1Y', field: 'one_year' },
  { value: '3y', text: '3Y', field: 'three_year' },
  { value: '5y', text: '5Y', field: 'five_year' },
  { value: 'all', text: 'All', field: 'inception' },
] as const satisfies { value: string; text: string; field: keyof SchemePerformance }[]
export type PeriodTab = (typeof periods)[number]['value']

/** A return in per cent a year; undefined for a period that is longer than the scheme is old. */
export function returnOver(returns: SchemePerformance | undefined, field: keyof SchemePerformance) {
  const figure = Number.parseFloat(String(returns?.[field]))
  return Number.isNaN(figure) ? undefined : figure
}
