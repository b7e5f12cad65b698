import type { Numeric } from '@/market/numbers'

/** The margin for one lot of a future or option. */
export interface SpanMargin {
  'Initial Margin Long': number
  'Initial Margin Short': number
  'Total Margin Long': number
  'Total Margin Short': number
  'Instrument Type': string
  /** A price times the lot size times this factor is in rupees. */
  CVF: number
  'Lot Size': Numeric
  /** The exchange; it decides which of the following fields are filled. */
  'Market Segment'?: string
  'Special Long Margin'?: Numeric
  'Special Short Margin'?: Numeric
  'Exposure Margin'?: Numeric
  'Exposure/ Special Margin Long'?: Numeric
  'Exposure/ Special Margin Short'?: Numeric
}
