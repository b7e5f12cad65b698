import { clsConstants as c } from '@/core/constants'
import type { RuleSet } from './exchanges'
import type { Flags } from './field-flags'
import { auctions, EQUITIES, FUTIDX, FUTIVX, FUTSTK, NCDEXCOMDTY, OPTIDX, OPTSTK } from './instruments'
import { isStopLoss } from './orders/order-types'

/** The flag of a field for an instrument; undefined leaves it as it is. */
type Rule = (instrument: string) => boolean | undefined

const yes: Rule = () => true
const no: Rule = () => false
const asIs: Rule = () => undefined
const except =
  (...instruments: readonly string[]): Rule =>
  (instrument) =>
    !instruments.includes(instrument)
/** Auctions of the commodity exchanges have no flags of their own: they keep what the instrument gave them. */
const butAuctionsAsIs =
  (rule: Rule): Rule =>
  (instrument) =>
    auctions.includes(instrument) ? undefined : rule(instrument)

const contractsOnShares: readonly string[] = [FUTIDX, FUTIVX, FUTSTK, OPTIDX, OPTSTK]
const exceptContracts = except(...contractsOnShares)
const exceptSpot = except(NCDEXCOMDTY)
const [yesButAuctions, noButAuctions] = [butAuctionsAsIs(yes), butAuctionsAsIs(no)]

type TriggerAndDisclosed = [trigger: Rule, disclosed: Rule]
type ByOrderType = [stopLoss: TriggerAndDisclosed, limit: TriggerAndDisclosed, other: TriggerAndDisclosed]

const usual: ByOrderType = [
  [yes, yes],
  [no, yes],
  [no, yes],
]
const commodities: ByOrderType = [
  [yesButAuctions, yesButAuctions],
  [noButAuctions, yesButAuctions],
  [noButAuctions, yesButAuctions],
]

/** Trigger price and disclosed quantity by order type. */
// prettier-ignore
const byOrderType: Record<RuleSet, ByOrderType> = {
  //          stop-loss    limit                  market, auction
  clsNSE:    [[yes, no],   [no, exceptContracts], [no, exceptContracts]],
  clsBSE:    usual,
  clsNSX:    [[yes, no],   [no, yes],             [no, yes]],
  clsBSECDX: usual,
  clsMCXSX:  usual,
  clsMCX:    commodities,
  clsICEX:   commodities,
  clsNCDEX:  [[yes, yes],  [no, exceptSpot],      [no, yes]],
  clsNSEL:   usual,
  clsNMCE:   [[yes, asIs], [no, asIs],            [no, asIs]],
  clsNSEOTS: [[yes, no],   [no, no],              [asIs, asIs]],
}

export function fieldsOfOrderType(rules: RuleSet, orderType: string, instrument: string): Flags {
  const [stopLoss, limit, other] = byOrderType[rules]
  const isLimit = orderType === c.C_S_ORDER_REGULARLOT_TEXT
  const [trigger, disclosed] = isStopLoss(orderType) ? stopLoss : isLimit ? limit : other
  return { hasTriggerPrice: trigger(instrument), hasDiscQty: disclosed(instrument) }
}

type DisclosedRule = (instrument: string, isStopLoss: boolean) => boolean | undefined

const sharesOnly: DisclosedRule = (instrument, isStopLoss) =>
  exceptContracts(instrument) && !(isStopLoss && instrument === EQUITIES)
const notWithStopLoss: DisclosedRule = (_instrument, isStopLoss) => !isStopLoss

/** Whether an order that waits in the market may hide a part of its quantity, and whether a day order has COL. */
// prettier-ignore
const whileWaiting: Record<RuleSet, [disclosed: DisclosedRule, col: Rule]> = {
  clsNSE:    [sharesOnly,      (instrument) => contractsOnShares.includes(instrument) || undefined],
  clsBSE:    [sharesOnly,      asIs],
  clsNSX:    [notWithStopLoss, yes],
  clsBSECDX: [notWithStopLoss, yes],
  clsMCXSX:  [yes,             asIs],
  clsMCX:    [yesButAuctions,  asIs],
  clsICEX:   [yesButAuctions,  asIs],
  clsNCDEX:  [exceptSpot,      asIs],
  clsNSEL:   [yes,             asIs],
  clsNMCE:   [asIs,            asIs],
  clsNSEOTS: [asIs,            asIs],
}

export function fieldsOfValidity(
  rules: RuleSet,
  validity: string,
  instrument: string,
  orderType: string,
): Flags {
  const [disclosed, col] = whileWaiting[rules]
  const mayDisclose = disclosed(instrument, isStopLoss(orderType))
  return {
    hasDay: validity === c.C_S_VALUE_GTD,
    // An order that trades at once or not at all hides nothing.
    hasDiscQty: mayDisclose && validity !== c.C_S_VALUE_IOC,
    hasCOL: col(instrument) && validity === c.C_S_VALUE_DAY,
  }
}
