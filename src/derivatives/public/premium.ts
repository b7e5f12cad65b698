import type { LivePrice } from '@/ui/components'

/**
 * What a future costs more than its underlying: "12.50", or "-3.00" for a discount. It follows both prices, and is
 * undefined until both are known. Currencies have four decimals, as their prices do.
 */
export function premiumOf(future: LivePrice, spot: LivePrice | undefined) {
  const [price, underlying] = [Number(future.LTP), Number(spot?.LTP)]
  const decimals = Math.max(2, future.LTP.split('.')[1]?.length ?? 0)
  return price > 0 && underlying > 0 ? (price - underlying).toFixed(decimals) : undefined
}
