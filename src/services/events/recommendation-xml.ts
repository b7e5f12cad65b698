/** One step of a recommendation. It has every attribute of its XML element; these are the ones that the app reads. */
export interface RecoChild {
  sRecoId?: string
  /** Contains "1D" for a recommended order cart. */
  sRecoGroup?: string
  sFormattedReco?: string
  /** "1" buy, "2" sell. */
  nBuySell?: string
  SQPrice?: string
  SLPrice?: string
  sSubTypes?: string
  dEnteredTime?: string
  /** "ND" when the step names none. */
  targetPrice: number | 'ND'
  SLprice: number | 'ND'
  buyExit?: string
  /** `sSubTypes` with "Buy" for "Long" and "Sell" for "Short". Missing when it has neither word. */
  subTypes?: string
  /** The step follows up an earlier call, so its text says more than its prices. */
  showRecoText: boolean
  [attribute: string]: unknown
}

const sideWords = [
  ['Long', 'Buy'],
  ['Short', 'Sell'],
  ['short', 'Sell'],
] as const
const followUp =
  /^((BUY|SELL)CALL-(SQUAREOFFPARTIAL|STOPLOSSTRIGGERED|SQUAREOFFTRIGGERED)|EXIT(BUY|SELL))$|ADD/

function priceOf(text = '') {
  const price = Number.parseFloat(text)
  return Number.isNaN(price) ? 'ND' : price
}

function childOf(element: Element): RecoChild {
  const fields = Object.fromEntries([...element.attributes].map(({ name, value }) => [name, value]))
  const { SQPrice, SLPrice, nBuySell, sSubTypes = '' } = fields
  const words = sideWords.find(([word]) => sSubTypes.includes(word))
  const subTypes = words && sSubTypes.replace(words[0], words[1])
  return {
    ...fields,
    targetPrice: priceOf(SQPrice),
    SLprice: priceOf(SLPrice),
    buyExit: nBuySell,
    subTypes,
    showRecoText: followUp.test((subTypes ?? '').replace(/\s/g, '').toUpperCase()),
  }
}

/** Returns the steps in a recommendation's `sRecoDetails`, as they stand there. Text that is not XML has none. */
export function convertXmlToJson(xml = '') {
  const elements = new DOMParser().parseFromString(xml, 'text/xml').getElementsByTagName('RecoChild')
  return [...elements].map(childOf)
}
