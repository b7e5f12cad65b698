/** Gaps between strikes as the exchanges choose them: about one per cent of the price, in round numbers. */
export function strikeStep(price: number, share = 0.012): number {
  const rough = price * share
  const power = 10 ** Math.floor(Math.log10(rough))
  const round = [1, 2, 2.5, 5, 10].find((step) => step * power >= rough) ?? 10
  return Number((round * power).toFixed(6))
}
