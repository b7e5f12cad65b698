import type { Numeric } from '@/market/numbers'
import { path } from '../gateway'
import type { OIBuildUp } from '../records'
import { getResult } from './calls'

/** The calls and puts on a symbol around its price. Each row is the JSON text of a `PutCallRow`. */
export const PutCallMasterData = (mappedSegment: Numeric, symbol: string) =>
  getResult<string[]>('PutCallMasterData', path`v1/PutCallMasterData/${mappedSegment}/${symbol}/1/null`)

/** What price and open interest of a future have said today. `column` is its place in the list of futures, from 1. */
export const OIDataForScrip = (mappedSegment: Numeric, token: Numeric, column: number) =>
  getResult<[steps?: OIBuildUp]>(
    'OIDataForScrip',
    path`v1/OIDataForScrip/${mappedSegment}/${token}/${column}`,
  )
