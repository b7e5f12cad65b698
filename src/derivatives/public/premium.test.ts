/*
 * Checks that the premium keeps the decimals of the future's price, and that an underlying at zero
 * gives none.
 */
import { expect, test } from 'vitest'
import type { LivePrice } from '@/ui/components'
import { premiumOf } from './premium'

const price = (LTP: string) => ({ LTP }) as LivePrice

test.each([
  ['2839.35', '2824.95', '14.40'],
  ['80.0225', '80.1000', '-0.0775'],
  ['2839.35', '0.00', undefined],
])('a future at %s over %s', (future, spot, premium) =>
  expect(premiumOf(price(future), price(spot))).toBe(premium),
)
