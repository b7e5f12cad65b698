/** "21447.97" → "21,447.97", with the decimals that the exchange gives. */
export function priceText(price: string) {
  const [rupees = '', ...paise] = price.split('.')
  return [rupees.replace(/\B(?=(\d\d)*\d{3}$)/g, ','), ...paise].join('.')
}
