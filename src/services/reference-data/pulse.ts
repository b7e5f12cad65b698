import { path } from '../gateway'
import type { PulseContract } from '../records'
import { getResult } from './calls'

/** Contracts on a symbol that are worth a look at the moment. `status` is 1 on success. */
export const FNOPulseData = (symbol: string) =>
  getResult<PulseContract[]>('FNOPulseData', path`v1/FNOPulseData/2/${symbol}/null/null`)
