// Lengths that the broker's configuration decides. Start-up sets them once, before any screen that checks input.
// They are live: `clsConstants.MPIN_LENGTH` always reads the present value.

export let MPIN_LENGTH = 4
export let MIN_PASSWORD_LENGTH = 8
export let PASSWORD_LENGTH = 12

export function setInputLengths(lengths: { mpin: number; minPassword: number; password: number }) {
  MPIN_LENGTH = lengths.mpin
  MIN_PASSWORD_LENGTH = lengths.minPassword
  PASSWORD_LENGTH = lengths.password
}
