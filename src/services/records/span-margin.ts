import { amount, count, record, text, type Read } from '@/core/kinds'

/** The margin for one lot of a future or option. */
export const spanMargin = record({
  'Initial Margin Long': amount,
  'Initial Margin Short': amount,
  'Total Margin Long': amount,
  'Total Margin Short': amount,
  'Instrument Type': text,
  /** A price times the lot size times this factor is in rupees. */
  CVF: count,
  'Lot Size': count,
  /** The exchange; it decides which of the following fields are filled. */
  'Market Segment': text,
  'Special Long Margin': amount,
  'Special Short Margin': amount,
  'Exposure Margin': amount,
  'Exposure/ Special Margin Long': amount,
  'Exposure/ Special Margin Short': amount,
})
export type SpanMargin = Read<typeof spanMargin>
