/**
 * Lists futures and options with the values and labels to choose from.
 */
export type ContractKind = 'FUT' | 'OPT'

export const contractKinds = [
  { value: 'FUT', text: 'Futures' },
  { value: 'OPT', text: 'Options' },
] as const
