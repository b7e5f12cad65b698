/** What the screens of the login show below their forms. */

export const brokerInfo = [
  {
    index1: { name: 'NSE', memberId: '90001', sebiRegNo: 'INZ000000001' },
    index2: { name: 'BSE', memberId: '9001', sebiRegNo: 'INZ000000001' },
  },
  {
    index1: { name: 'MCX', memberId: '59001', sebiRegNo: 'INZ000000001' },
    index2: { name: 'NCDEX', memberId: '01301', sebiRegNo: 'INZ000000001' },
  },
  { index1: { name: 'CDSL', memberId: '12081600', sebiRegNo: 'IN-DP-000-2020' } },
]

/**
 * The four times share one type, so only their order keeps them apart. The Amo pair passes
 * midnight: for NSE Equity it opens at 16:00, after the close, and ends at 08:59, before the next
 * opening at 09:15.
 */
const hours = (name: string, Open: string, Close: string, AmoOpen: string, AmoClose: string) => ({
  // The app reads the name under this spelling.
  ExchnageName: name,
  Open,
  Close,
  AmoOpen,
  AmoClose,
})

/**
 * These times are written out here and not derived from the market's segments, so a change of
 * trading hours there does not reach them. Keep AmoOpen later than Close and AmoClose earlier than
 * Open, as in the present rows.
 */
export const exchangeTimes = [
  hours('NSE Equity', '09:15', '15:30', '16:00', '08:59'),
  hours('NSE F&O', '09:15', '15:30', '16:00', '09:10'),
  hours('BSE Equity', '09:15', '15:30', '16:00', '08:59'),
  hours('BSE F&O', '09:15', '15:30', '16:00', '09:10'),
  hours('NSE Currency', '09:00', '17:00', '17:30', '08:55'),
  hours('MCX', '09:00', '23:30', '23:45', '08:55'),
  hours('NCDEX', '10:00', '17:00', '17:30', '09:55'),
]

export const aboutUs = `<p><b>Zolt Practice</b> is a broker that exists only on this machine. It has everything that a broker has,
money excepted: prices move, orders are filled, and nothing of it is real.</p>
<p>Use it to find your way around before you trade with your savings.</p>`

/**
 * This only tells the rules and enforces none, so a changed limit has to be changed here by hand
 * as well.
 */
export const passwordPolicy = `<ul>
<li>8 to 12 characters</li>
<li>at least one letter, one digit and one special character</li>
<li>none of your last five passwords</li>
<li>a new one every 90 days</li>
</ul>`

/**
 * Unlike its neighbours this is plain text without markup: its paragraphs and numbered points
 * depend on the line breaks.
 */
export const terms = `These are the terms of a practice broker. Nothing that you do here has a consequence outside of this machine.

1. Orders, trades, funds and holdings are made up.
2. Prices are made up too, and say nothing about those of the exchanges.
3. Whatever you enter stays on this machine.`

export const issueTerms = `<p>You apply at the price and for the quantity that you enter. The amount is blocked in your bank account until the
shares are allotted, and released for what is not allotted.</p>`

export const sipTerms = `<p>An equity SIP places an order for you on each of the chosen days at the market price. You can change or end it at
any time before the day's order is placed.</p>`
