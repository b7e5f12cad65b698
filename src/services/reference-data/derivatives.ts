import { asking } from '@/core/http'
import { rows, type Kind } from '@/core/kinds'
import type { Numeric } from '@/market/figures/numbers'
import { path } from '../gateway'
import { oiBuildUp, putCallRow, type PutCallRow } from '../records/derivatives'
import { getResult } from './calls'

/** Each row comes as JSON text. What is no JSON is left out, as what is no record. */
const putCallRows: Kind<PutCallRow[]> = (value) =>
  rows(putCallRow)(Array.isArray(value) ? value.map(parsed) : undefined)

function parsed(row: unknown): unknown {
  try {
    return typeof row === 'string' ? JSON.parse(row) : row
  } catch {
    return undefined
  }
}

/** The calls and puts on a symbol around its price. */
export const PutCallMasterData = (mappedSegment: Numeric, symbol: string) =>
  getResult(
    'PutCallMasterData',
    asking(path`v1/PutCallMasterData/${mappedSegment}/${symbol}/1/null`),
    putCallRows,
  )

/** What price and open interest of a future have said today, as the only row. `column` is its place in the list of futures, from 1. */
export const OIDataForScrip = (mappedSegment: Numeric, token: Numeric, column: number) =>
  getResult(
    'OIDataForScrip',
    asking(path`v1/OIDataForScrip/${mappedSegment}/${token}/${column}`),
    rows(oiBuildUp),
  )
