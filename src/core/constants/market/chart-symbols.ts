/**
 * A day of the historic chart travels as a compact text: open, high above open, open above low, close above low and
 * volume, with a letter for each frequent piece of it. Digits, commas and signs stand for themselves.
 */
export const chartSymbols: Record<string, string> = {
  // Runs of fields that are 0.
  A: ',0,',
  B: ',0,0,',
  C: ',0,0,0,',
  D: ',0,0,0,0,',
  // Ends and beginnings of fields.
  E: '0,',
  F: '5,',
  G: ',+',
  H: ',-',
  // Two digits.
  I: '00',
  J: '10',
  K: '20',
  L: '30',
  M: '40',
  N: '50',
  O: '60',
  P: '70',
  Q: '80',
  R: '90',
  // One digit.
  a: '0',
  b: '1',
  c: '2',
  d: '3',
  e: '4',
  f: '5',
  g: '6',
  h: '7',
  i: '8',
  j: '9',
}
