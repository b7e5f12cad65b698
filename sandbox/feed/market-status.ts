import { clsConstants as c } from '@/core/constants'
import { clock } from '../clock'
import { prices } from '../market/prices'
import { segmentList } from '../market/segments'
import { fieldsText } from './messages'
import { feedTime } from './quotes'

/** Kinds of session, and their states. */
const NORMAL_MARKET = 1
const AFTER_MARKET_ORDERS = 7
const OPEN = 1
const SHUT = 0
/** For the normal market 0 means that it is about to open. */
const CLOSED = 2

/** Every segment with the state of its sessions. */
export function marketStatus(): string {
  const states = segmentList.map(({ id }) => {
    const [normal, after] = prices.isHalted(id) ? [CLOSED, OPEN] : [OPEN, SHUT]
    return [id, `${NORMAL_MARKET}:${normal},${AFTER_MARKET_ORDERS}:${after}`] as const
  })
  // The protocol version stands first: by it the status is found at the end of the answer to a logon.
  return fieldsText([
    [c.C_S_TAG_MSGVERSION, c.C_S_TAG_COMMPROTOCOL],
    [c.C_S_TAG_MSGCODE, c.C_V_MSGCODES_MARKETSTATUS_REPONSE],
    [c.C_S_TAG_MSGTIME, feedTime(clock.now())],
    ...states,
  ])
}
