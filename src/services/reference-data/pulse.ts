import { asking } from '@/core/http'
import { rows } from '@/core/kinds'
import { path } from '../gateway'
import { pulseContract, visTrelRow } from '../records/companies/pulse'
import { getResult } from './calls'

/** Contracts on a symbol that are worth a look at the moment. `status` is 1 on success. */
export const FNOPulseData = (symbol: string) =>
  getResult('FNOPulseData', asking(path`v1/FNOPulseData/2/${symbol}/null/null`), rows(pulseContract))

/** Shares of NSE (1) or BSE (8) that are worth a look, of one index or sector or of "All". `status` is 1 on success. */
export const visTrelData = (mappedSegment: number, index: string) =>
  getResult('visTrelData', asking(path`v1/visTrelData/${mappedSegment}/${index}/null`), rows(visTrelRow))
