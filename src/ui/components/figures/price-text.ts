/** "21447.97" → "21,447.97", with the decimals that the exchange gives; of a range, both ends. Unknown ones read "–". */
export const priceText = (price: string | number | null | undefined) =>
  String(price ?? '–').replace(
    /(\d+)(\.\d+)?/g,
    (_, rupees: string, paise = '') => rupees.replace(/\B(?=(\d\d)*\d{3}$)/g, ',') + paise,
  )
