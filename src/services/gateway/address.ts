type Value = string | number | boolean | null | undefined

const encoded = (value: Value) => encodeURIComponent(value ?? '')

/**
 * Builds an address. Whatever is put in is encoded, once, and arrives as it was, with and without encrypted payloads:
 *
 *     path`v1/orders/${exchange}/${orderId}`
 */
export const path = (texts: TemplateStringsArray, ...values: Value[]) =>
  texts.reduce((address, text, i) => address + encoded(values[i - 1]) + text)

/** The parameters in their order; one without a value stays, empty. */
export const query = (parameters: Record<string, Value>) =>
  `?${Object.entries(parameters)
    .map(([name, value]) => `${name}=${encoded(value)}`)
    .join('&')}`
