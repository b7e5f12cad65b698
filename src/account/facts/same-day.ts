import { indianDay } from '@/platform/indian-time'
import type { Fact } from '../send'

export const newDayText =
  'A new day has begun meanwhile. Nothing was sent. Please check your order and confirm again.'

/**
 * It is still this day, by default the present one. For requests that name days or count them, and for new orders, whose
 * scrip may have been banned overnight.
 */
export const sameDay = (day = indianDay()): Fact => ({
  recheck: async () => (indianDay() === day ? '' : newDayText),
})
