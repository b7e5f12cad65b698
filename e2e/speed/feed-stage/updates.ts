// The stream of the measurement. Both ends know it by heart, so the page can tell what it has missed.

export const perMessage = 20
export const close = 5_000_000

/** Within a round each scrip has one update. */
export const scripOf = (update: number, scrips: number) => (update * 7) % scrips

/** In paise: up and down in turn, so that every tick changes the tint, and further from the close with each round. */
export const priceOf = (round: number) => close + (round % 2 ? 1 : -1) * (round + 1)
export const roundOf = (rupees: string) =>
  Math.abs(Math.round(Number(rupees.replaceAll(',', '')) * 100) - close) - 1
