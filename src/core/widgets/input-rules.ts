/** Which texts a number field takes, finished or not: "-", "." and "-." may still become numbers. */
export interface NumberRule {
  allowDecimals?: boolean
  allowSign?: boolean
  /** 2, or anything else for 4 decimals. */
  precision?: string | number
}

export function isAcceptable(text: string, rule: NumberRule = {}) {
  const { allowDecimals = true, allowSign = false, precision = 2 } = rule
  if (text === '') return true
  const sign = allowSign ? '-?' : ''
  const decimals = Number(precision) === 2 ? 2 : 4
  const number = allowDecimals ? `\\d*(\\.\\d{0,${decimals}})?` : '\\d+'
  return new RegExp(`^${sign}${number}$`).test(text)
}

/** The longest text of a name or id. */
export interface TextRule {
  /** Letters and digits. */
  alphaNum?: number | string
  /** Also "_" and "-". */
  alphaNumChar?: number | string
}

/** A name or id without what may not be in it. */
export function cleaned(text: string, { alphaNum, alphaNumChar }: TextRule) {
  const allowed = text.replace(alphaNum ? /[^a-z\d]/gi : /[^\w-]/g, '')
  const longest = Number(alphaNum || alphaNumChar)
  return longest ? allowed.slice(0, longest) : allowed
}
