import { rows } from '@/core/kinds'
import { g } from '@/core/state'
import type { Numeric } from '@/market/figures/numbers'
import { path } from '../gateway'
import { spanMargin } from '../records/span-margin'
import { getResult } from './calls'

/** `segment` is the mapped id. Unknown contracts have no rows. */
export const getSpanMargin = (segment: Numeric, token: Numeric) =>
  getResult('getSpanMargin', g.versionId + path`/getSpanMargin/${segment}/${token}`, rows(spanMargin))
