import { g } from '@/core/state'
import type { Numeric } from '@/market/numbers'
import { path } from '../gateway'
import type { SpanMargin } from '../records'
import { getResult } from './calls'

/** `segment` is the mapped id. Unknown contracts have no rows. */
export const getSpanMargin = (segment: Numeric, token: Numeric) =>
  getResult<SpanMargin[]>('getSpanMargin', g.versionId + path`/getSpanMargin/${segment}/${token}`)
