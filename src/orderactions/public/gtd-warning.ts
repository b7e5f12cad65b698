/** A good-till-date order is placed anew each day, so that its cancellation needs a further question. */
export const gtdWarning = (extent: 'cancelled permanently' | 'Cancelled only for the current day') => ({
  title: 'Cancel GTD Order',
  text: `GTD order shall be ${extent}. Do you wish to continue?`,
})
