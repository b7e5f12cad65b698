import { CommonMethods } from '@/core/common'
import type { OIBuildUp } from '@/services'

const lists = { '15min': 'sOIBuilUP', '30min': 'sOIBuilUP30Min', '60min': 'sOIBuilUP60Min' } as const

export type BuildUpPeriod = keyof typeof lists
export const buildUpPeriods = [
  { value: '15min', text: '15 Min' },
  { value: '30min', text: '30 Min' },
  { value: '60min', text: '60 Min' },
] as const

/**
 * The steps of a day, the latest first, each with its time and what it says of each future. A future that has no entry
 * at that time is left empty.
 */
export function buildUpRows(futures: readonly (OIBuildUp | undefined)[], period: BuildUpPeriod) {
  const columns = futures.map((future) => {
    const steps = future?.[lists[period]] ?? []
    return new Map(steps.flatMap(({ Key, Value }) => (Key === undefined ? [] : [[Key, Value] as const])))
  })
  const times = [...new Set(columns.flatMap((column) => [...column.keys()]))].sort((a, b) => b - a)
  return times.map((time) => [
    CommonMethods.ConvertToDateObjAmPM(time),
    ...columns.map((column) => column.get(time) ?? ''),
  ])
}
