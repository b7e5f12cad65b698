/** An instrument's figures for the catalogue. */
export const points = Array.from(
  { length: 120 },
  (_, at) => 2788 - at * 0.5 + 9 * Math.sin(at / 7) + 4 * Math.sin(at * 1.9),
)
const level = (price: string, quantity: string, orders: number) => ({ price, quantity, orders })
export const bids = [
  level('2,724.95', '412', 8),
  level('2,724.90', '186', 5),
  level('2,724.80', '1,240', 11),
  level('2,724.75', '95', 3),
  level('2,724.70', '730', 9),
]
export const offers = [
  level('2,725.05', '250', 4),
  level('2,725.10', '980', 12),
  level('2,725.20', '340', 6),
  level('2,725.25', '61', 2),
  level('2,725.40', '1,515', 14),
]
export const facts = [
  { text: 'Open', value: '2,788.00' },
  { text: 'Prev. close', value: '2,788.10' },
  { text: 'Volume', value: '68,41,209' },
  { text: 'Avg. price', value: '2,748.32' },
  { text: 'Lower circuit', value: '2,509.30' },
  { text: 'Upper circuit', value: '3,066.90' },
]

export const samplePrice = (LTP: string, NetChangeInRs: string, PercNetChange: string) => ({
  LTP,
  NetChangeInRs,
  PercNetChange,
  LTPTrend: NetChangeInRs.startsWith('-') ? 'color-negative' : 'color-positive',
})
