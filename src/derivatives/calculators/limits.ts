/** A check of a form: its message, and whether the form fails it. */
export type Check = [message: string, fails: boolean]

export const numberOf = (text: string | number) => parseFloat(String(text))
export const isOutside = (value: number, least: number, most: number) => value < least || value > most
export const firstProblem = (checks: readonly Check[]) => checks.find(([, fails]) => fails)?.[0]
