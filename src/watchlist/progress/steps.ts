/** What the sheet says while a step runs. */
export const steps = {
  0: 'Adding the list to your watchlists',
  1: 'Done',
  2: 'Saving your watchlist',
  3: 'Updating your watchlists',
  4: 'Adding to your watchlist',
  6: 'Saving your watchlist of funds',
  7: 'Updating your watchlist of funds',
  8: 'Removing schemes',
} as const

export type Step = `${keyof typeof steps}`
