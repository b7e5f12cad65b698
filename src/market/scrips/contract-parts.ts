/** How masters and order rows say that an instrument has no series, expiry, strike or option type. */
const nothing = new Set(['', 'NA', 'NaN', 'XX', '0', '-1'])

/** Such a part without its padding; "" when the instrument has none. */
export function given(part: string | number | null | undefined) {
  const text = String(part ?? '').trim()
  return nothing.has(text) ? '' : text
}
