/*
 * Builds what the app is told about a client during login. A common set of facts goes into the
 * answers of both steps, and the full session data adds tokens, socket addresses and the client's
 * trading rights. Those rights come from bit masks: the client's segments are one number, from
 * which the exchange names are derived, and the names in turn filter the product types. Nothing
 * here changes the client or the session.
 */
import type { Client } from '../../accounts/client'
import { fundLimits } from '../../accounts/entitlements'
import type { Session } from '../../accounts/sessions'
import { spelledDay, timeText } from '../../clock'
import type { Call } from '../../http/router'
import { segmentList, segments, type Segment } from '../../market/segments'
import { withAddresses } from '../masters'
import { tokenFor } from './secrets'

/** "2025-Jun-27 09:14:05" */
export const loginTime = (moment: number): string =>
  `${spelledDay(moment).split('-').reverse().join('-')} ${timeText(moment)}`

/** What both steps of a login say about the client. */
export const factsOf = (client: Client) => ({
  user_id: client.userId,
  alias_id: client.aliasId,
  user_name: client.name,
  mpin_enabled: client.mpin ? 1 : 0,
  mpinInvalidAttempt: client.wrongMpins,
  fingerprint_enabled: client.biometrics ? 1 : 0,
  ptnType: client.secondFactor,
  totp_enabled: client.totp,
})

/**
 * Adds the bits instead of joining them with OR, so a list must not name a segment twice: masks 1,
 * 2 and 8 give 11, but 1 and 1 would give 2, which is another segment's bit.
 */
const masks = (list: readonly Segment[]) => list.reduce((sum, { mask }) => sum + mask, 0)

/** The client's depository account, if any, and the page on which sales are authorised. */
export const depositoryRows = ({ depository: { name, id, account } }: Client, headers: Call['headers']) =>
  account
    ? [
        {
          sDepository: name,
          sDPId: id,
          nBeneficiaryAccountNumber: account,
          URL: withAddresses('{http}/pages/edis', headers),
        },
      ]
    : []

/**
 * Turns an open session into the reply. The session token is signed over the password and the
 * device, so a change of password ends its use, and the login strips the leading "S." before it
 * compares. The login time is the session's own start, not the moment of this call.
 */
export function sessionData({ client, token, feedToken, since, device }: Session, { headers }: Call) {
  const address = (path: string) => withAddresses(path, headers)
  // Keeps a segment when its bit is set in the client's number: with segments at 5, masks 1 and 4
  // stay and 2 goes.
  const exchanges = segmentList.filter(({ mask }) => client.segments & mask)
  const names = exchanges.map(({ api }) => api)
  return {
    ...factsOf(client),
    login_time: loginTime(since),
    access_token: token,
    session_token: `S.${tokenFor('device', client, device)}`,
    others: {
      feedToken,
      broadcastSocket: address('{ws}/broadcast'),
      messageSocket: address('{http}/messages'),
      templateId: 'TOLV',
      loginMode: 1,
      groupId: 'RETAIL',
      groupCode: '1',
      userCode: client.code,
      userStatus: client.userStatus,
      managerIP: '127.0.0.1',
      managerVersion: '10005',
      loginAllowed: client.segments,
      // Spot markets have prices and no orders.
      viewAllowed:
        client.segments |
        masks([segments.mcxSpot, segments.ncdexSpot, segments.nseCurrencySpot, segments.bseCurrencySpot]),
      marginPlusAllowed: masks([segments.nse, segments.bse, segments.nseFo, segments.bseFo]),
      trailingStopLossAllowed: masks([segments.nse, segments.nseFo]),
      exchanges: names,
      broadcastExchanges: names.join(','),
      productTypes: [
        'INTRADAY',
        'DELIVERY',
        'MARGIN',
        'CARRYFORWARD',
        'MTF',
        'BTST',
        'COVER',
        'BRACKET',
        'SIP',
      ],
      exchangeProductTypes: Object.fromEntries(
        Object.entries(client.products).filter(([name]) => names.includes(name)),
      ),
      dynamicProductTypes: client.dynamicProducts,
      facilities: client.facilities,
      marketProtection: { '1': '500', '8': '500', '2': '300', '4': '300', '512': '250', '268435456': '100' },
      gtdDays: client.gtdDays,
      maxOrderSlices: client.maxOrderSlices,
      maxFundAmount: Object.fromEntries(
        Object.entries(fundLimits).map(([name, amount]) => [name, amount.toFixed(2)]),
      ),
      poa: client.powerOfAttorney,
      edisForMtf: client.edisForMtf,
      dpDetails: depositoryRows(client, headers),
      participants: { nseEq: '', nseDerv: '', nsx: '', bse: '' },
    },
  }
}
