/*
 * Lets a test steer the running broker: its clock, prices, clients, feeds, settings and deliberate
 * faults. The handlers turn loose request fields into typed values, refuse what makes no sense and
 * pass the rest to the module that owns the state, so little is kept here. State is shared by the
 * whole process, which is why a reset has to undo what the other handlers change. Where the time
 * or a price moves, the exchange gets its look before the reply is made.
 */
import type { Client } from '../accounts/client'
import { accountAt, type DepositoryAccount } from '../accounts/entitlements'
import { newNotice } from '../accounts/notices'
import { resetClients } from '../accounts/practice-clients'
import { sessions } from '../accounts/sessions'
import { visitors } from '../accounts/visitors'
import { clock, indianMoment } from '../clock'
import { marketSections } from '../content/market-sections'
import { forgetRecommendations } from '../corporate/recommendations'
import { look, resume } from '../exchange/exchange'
import { behave, behaveAsUsual, behaviour } from '../feed/behaviour'
import { messages, type EventKind, type Switch } from '../feed/message-socket'
import { feed } from '../feed/server'
import { expireOtps } from '../gateway/authentication/secrets'
import { fieldsOf, listOf, numberOf, textOf } from '../gateway/gateway'
import { reports } from '../gateway/logging.routes'
import { changeSetting, resetSettings } from '../gateway/masters'
import { renewKey } from '../gateway/payloads'
import { announcements } from '../gateway/reference/announcements'
import { shownStatuses } from '../gateway/reference/broker.routes'
import { interoperability } from '../gateway/transactional/portfolio.routes'
import { instrumentAt } from '../gateway/transactional/requests'
import { Refusal, type Route } from '../http/router'
import { locatorOf } from '../market/instrument'
import { prices } from '../market/prices'
import { resetRestrictions, restrictions, watch } from '../market/restrictions'
import { segmentByApi, segmentList } from '../market/segments'
import { practiceSeed } from '../random'
import { addFault, clearFaults } from './faults'
import { setGaps } from './gaps'
import { assign, between, clientOf, get, post, type Fields } from './requests'

/**
 * An empty user id becomes undefined, so that the feed and the messages get a single form of "no
 * user named". Handlers that need a certain client use clientOf instead.
 */
const userOf = ({ userId }: Fields) => textOf(userId) || undefined

const scripOf = ({ exchange, token }: Fields) => instrumentAt(textOf(exchange), textOf(token))

/**
 * Turns the exchange's name in the API, such as NSE_EQ, into the segment's id. It throws on an
 * unknown name, so some callers use it for that check alone.
 */
function segmentOf({ exchange }: Fields): number {
  const segment = segmentByApi.get(textOf(exchange))
  if (!segment) throw new Refusal(400, 'exchange names no market')
  return segment.id
}

/** The first new issues and funds were offered in 2024. */
function knownTime(moment: number): number {
  // The lower limit is included and the upper one is not: midnight of 1 January 2100 in India is
  // refused. NaN fails both comparisons and is refused too.
  if (moment >= indianMoment('2024-04-01') && moment < indianMoment('2100-01-01')) return moment
  throw new Refusal(400, 'The time must lie between April 2024 and 2099')
}

/**
 * A number is taken as milliseconds since 1970, a text such as "2025-06-27 11:00" as Indian time.
 * Without a time the clock is reset and `stopped` is not looked at; with one, the clock stands
 * still only if `stopped` is exactly true.
 */
function setClock({ time, stopped }: Fields): void {
  if (time === undefined) clock.reset()
  else clock.set(knownTime(typeof time === 'number' ? time : indianMoment(textOf(time))), stopped === true)
}

/** Everything that a test may have changed; the prices' seed stays. */
function resetAll(fields: Fields): void {
  // This comes first because it may throw: a refused time then leaves the rest as it was. It also
  // means that the steps below already run on the new day.
  setClock(fields)
  clearFaults()
  setGaps(0, 0)
  for (const { id } of segmentList) prices.resume(id)
  behaveAsUsual()
  resetSettings()
  prices.release()
  // The accounts begin on the new day, so the old one has to end before.
  look()
  interoperability.on = false
  resetRestrictions()
  // The arrays are emptied in place, so whoever holds one of them goes on writing to the list that
  // `log` returns.
  for (const list of Object.values(reports)) list.length = 0
  sessions.endAll()
  visitors.reset()
  announcements.clear()
  shownStatuses.clear()
  marketSections.show(0)
  forgetRecommendations()
  resetClients()
}

/** What of a client a test may set by name. */
const settable = [
  'name',
  'aliasId',
  'mobile',
  'email',
  'password',
  'mpin',
  'biometrics',
  'secondFactor',
  'totp',
  'wrongPasswords',
  'wrongMpins',
  'passwordExpired',
  'mpinExpired',
  'suspended',
  'oneSessionOnly',
  'powerOfAttorney',
  'edisForMtf',
  'gtdDays',
  'maxOrderSlices',
  'fundMode',
  'holdsPurchases',
  'segments',
  'userStatus',
] as const satisfies (keyof Client)[]

/**
 * Changes what the request names and leaves the rest of the client alone. Plain values go through
 * the list of settable names; the fields below need a conversion or a check, or lie deeper in the
 * client. Changes to what a login reports show at the client's next sign-in.
 */
function changeClient(fields: Fields): void {
  const client = clientOf(fields)
  assign(client, settable, fields)
  // The comparison is with undefined, so that a cash of 0 counts as a value and empties the
  // account.
  if (fields.cash !== undefined) client.ledger.cash = numberOf(fields.cash)
  if (fields.depository !== undefined) client.depository = depositoryOf(client, fields.depository)
  const rules = ['requests', 'day', 'request', 'dpCheck', 'settlement', 'listsAll', 'refuses'] as const
  assign(client.depositoryRules, rules, fieldsOf(fields.depositoryRules))
  if (fields.sipSides !== undefined) client.sipSides = listOf(fields.sipSides).map(textOf)
  // Replaces the whole list, numbered from 1 in the order of the keys. For example { INTRADAY:
  // "Quick" } gives one entry with type INTRADAY, description "Quick", sequence 1 and the remark
  // "Quick is the broker's name for intraday orders."
  if (fields.dynamicProducts !== undefined)
    client.dynamicProducts = Object.entries(fieldsOf(fields.dynamicProducts)).map(([product, name], i) => ({
      sDefaultProductType: product,
      sDescription: textOf(name),
      sRemarks: `${textOf(name)} is the broker's name for ${product.toLowerCase()} orders.`,
      nDefaultProductSequence: i + 1,
    }))
  // Facilities are merged by name: null removes one, another value sets it as text, and those not
  // named stay.
  for (const [name, value] of Object.entries(fieldsOf(fields.facilities))) {
    if (value === null) delete client.facilities[name]
    else client.facilities[name] = textOf(value)
  }
  // Each list replaces that of its exchange, and exchanges not named keep theirs. An empty list is
  // allowed and leaves the exchange without products.
  for (const [exchange, products] of Object.entries(fieldsOf(fields.products))) {
    if (!segmentByApi.has(exchange) || !Array.isArray(products))
      throw new Refusal(400, 'products must hold a list for each exchange')
    client.products[exchange] = products.map(textOf)
  }
}

/**
 * "none" keeps the depository's name but drops the account number. Moving to a named depository
 * takes the present number along; if there is none, as after "none", the client's code takes its
 * place, filled up with zeros to eight characters: AB12 becomes 0000AB12.
 */
function depositoryOf({ depository, code }: Client, name: unknown): DepositoryAccount {
  if (name === 'none') return accountAt(depository.name, '')
  if (name !== 'CDSL' && name !== 'NSDL') throw new Refusal(400, 'depository must be CDSL, NSDL or none')
  return accountAt(name, depository.account || code.padStart(8, '0'))
}

/** Shows banners to clients and guests after every login; a count of 0 removes them. */
function showBanners(fields: Fields): void {
  // The count holds for each of the two modes: 3 makes six entries, pictures 1 to 3 for registered
  // users and the same three for guests. Without a count there is one for each.
  const count = fields.count === undefined ? 1 : between('count', fields.count, 0, 9)
  const banners = ['register', 'guest'].flatMap((mode) =>
    Array.from({ length: count }, (_, index) => ({
      type: 'banner',
      mode,
      img: `{http}/content/banners/${index + 1}`,
      link: '{http}/pages/refer',
    })),
  )
  // Overwritten, not deleted: a phone still uses a deleted setting during the start that learns of the deletion.
  changeSetting('APP_PROMOTIONAL_DATA', JSON.stringify(banners))
  // The flag has to follow the list: a count of 0 stores an empty list and switches the banners
  // off.
  changeSetting('APP_ADVERTISEMENT_BANNER_FLAG', count ? '1' : '0')
}

/** Charts of others, among which clients choose; a count of 0 leaves the app its own. */
function offerCharts(fields: Fields): void {
  // Without a count two sources are offered. Five is the limit because there are five names to
  // take from.
  const count = fields.count === undefined ? 2 : between('count', fields.count, 0, 5)
  const names = ['Practice Charts', 'Wide Charts', 'Quick Charts', 'Plain Charts', 'Dark Charts']
  const sources = names.slice(0, count).map((name, i) => ({
    id: i + 1,
    name,
    endpoint: `{http}/pages/chart?source=${i + 1}&`,
  }))
  changeSetting('APP_MULTI_CHART', count ? JSON.stringify(sources) : '')
}

/**
 * Some handlers wrap an assignment in void, since an arrow function would otherwise return the
 * assigned value as its result.
 */
export const routes: Route[] = [
  get('ready', () => ({ ready: true })),
  get('log', () => reports),
  get('watched', (query) => feed.watched(userOf(query))),
  post('reset', resetAll),
  post('seed', (fields) => {
    // The seed is set before the reset, so that what the reset makes anew is made under it. The
    // same fields go on to the reset, so `time` and `stopped` work here too.
    practiceSeed.set(numberOf(fields.seed))
    resetAll(fields)
  }),

  post('clock', (fields) => {
    // The target time is checked, not the step: advance is added to the present time, and what
    // knownTime lets through is turned back into a difference. An advance of 60000 is one minute.
    if (fields.advance === undefined) setClock(fields)
    else clock.advance(knownTime(clock.now() + numberOf(fields.advance)) - clock.now())
    look()
    return new Date(clock.now()).toISOString()
  }),
  post('price', (fields) => {
    const instrument = scripOf(fields)
    // Without a price the instrument is released again. Otherwise a spread may go down to -100,
    // since it can be negative, while others start at 0.0025. The upper limit keeps price times
    // locator within 2,000,000,000: a locator of 100 allows prices up to 20,000,000.
    if (fields.price === undefined) prices.release(instrument)
    else
      prices.set(
        instrument,
        between('price', fields.price, instrument.nSpread ? -100 : 0.0025, 2e9 / locatorOf(instrument)),
      )
    look()
    return prices.quote(instrument)
  }),
  post('untraded', (fields) => prices.setUntraded(scripOf(fields))),
  post('halt', (fields) => prices.halt(segmentOf(fields))),
  post('resume', (fields) => resume(segmentOf(fields))),
  post('restrict', ({ symbol, banned, withoutExits, surveillance }) => {
    const name = textOf(symbol)
    if (!name) throw new Refusal(400, 'symbol is missing')
    // Undefined leaves a restriction as it is, so a request can change one and not touch the
    // others.
    if (banned !== undefined) restrictions.banned[banned ? 'add' : 'delete'](name)
    if (withoutExits !== undefined) restrictions.withoutExits[withoutExits ? 'add' : 'delete'](name)
    if (surveillance !== undefined) watch(name, textOf(surveillance))
  }),

  post('client', changeClient),
  /** What the client has to answer at the next login. */
  post('notice', (fields) => {
    const [title, text] = [textOf(fields.title), textOf(fields.text)]
    if (!title || !text) throw new Refusal(400, 'title and text are missing')
    const { notices } = clientOf(fields)
    const notice = newNotice({
      title,
      text,
      checkbox: textOf(fields.checkbox),
      mayReject: fields.mayReject === true,
      logOffQuestion: textOf(fields.logOffQuestion),
      acceptLabel: textOf(fields.acceptLabel),
      rejectLabel: textOf(fields.rejectLabel),
      ...(fields.buttons === undefined ? {} : { buttons: numberOf(fields.buttons) }),
    })
    // The notice waits in the client's own list; the id is returned so that a test can recognise
    // it later.
    notices.push(notice)
    return { notice_id: notice.id }
  }),
  post('expire', (fields) => sessions.of(clientOf(fields)).forEach((session) => sessions.end(session))),
  post('expire-otps', expireOtps),
  post('guests', ({ withoutOtp }) => void (visitors.trustsGuests = withoutOtp === true)),
  post('setting', ({ key, value }) => changeSetting(textOf(key), value === null ? null : textOf(value))),
  post('banner', showBanners),
  post('charts', offerCharts),
  post('sections', ({ count }) =>
    marketSections.show(count === undefined ? 1 : between('count', count, 0, 3)),
  ),
  post('market-status', (fields) => {
    // Called for its refusal alone: an unknown exchange must not get into the map, which is keyed
    // by the API name and not by the segment's id.
    segmentOf(fields)
    if (textOf(fields.status)) shownStatuses.set(textOf(fields.exchange), textOf(fields.status))
    else shownStatuses.delete(textOf(fields.exchange))
  }),
  post('new-key', renewKey),
  post('interoperability', ({ on }) => void (interoperability.on = on !== false)),

  post('fault', ({ call, method, status, delay, times, body, encrypted, loseReply }) => {
    if (!textOf(call)) throw new Refusal(400, 'call is missing')
    // Status 0 stands for a broken connection and lies outside the range of 200 to 599, so it is
    // let through before the range is checked. With loseReply the request is still carried out and
    // only its answer is lost.
    addFault({
      call: textOf(call),
      method: textOf(method),
      delay: between('delay', delay, 0, 3_600_000),
      status: status === undefined ? undefined : status === 0 ? 0 : between('status', status, 200, 599),
      times: times === undefined ? undefined : numberOf(times),
      body,
      encrypted: encrypted === true,
      loseReply: loseReply === true,
    })
  }),
  post('faults/clear', clearFaults),
  post('gaps', ({ share, seed }) => setGaps(between('share', share, 0, 1), numberOf(seed))),

  post('feed', (fields) => {
    // Starts from a copy of the present behaviour, so fields that are not named keep their value.
    // The rate is checked before anything is assigned, and `behave` comes last, so a refused
    // request changes nothing.
    const wanted = { ...behaviour }
    between('updatesPerSecond', fields.updatesPerSecond, 0, 10_000)
    assign(wanted, ['form', 'ragged', 'silent', 'compressed', 'updatesPerSecond'], fields)
    behave(wanted)
  }),
  post('drop', (fields) => {
    // Without `socket` both connections drop; "messages" spares the feed and "broadcast" spares
    // the messages. Cutting in the middle applies to the feed only.
    if (fields.socket !== 'messages') feed.drop(userOf(fields), fields.inTheMiddle === true)
    if (fields.socket !== 'broadcast') messages.drop(userOf(fields))
  }),
  post('log-off', (fields) =>
    feed.logOff(textOf(fields.reason) || 'Logged in on another device.', userOf(fields)),
  ),
  post('message', (fields) =>
    messages.send(clientOf(fields).userId, textOf(fields.kind) as EventKind, fieldsOf(fields.message)),
  ),
  post('switch', (fields) => messages.command(textOf(fields.name) as Switch, userOf(fields))),
  post('announce', (fields) => {
    // The announcement goes both into the list and out on the feed, with the same optional user.
    const [subject, text, userId] = [textOf(fields.subject), textOf(fields.text), userOf(fields)]
    announcements.add(subject, text, userId)
    feed.announce(subject, text, userId)
  }),
  post('news', ({ id, headline, categories, isins }) =>
    feed.news({
      id: textOf(id) || String(clock.now()),
      headline: textOf(headline),
      ...(categories ? { categories: listOf(categories).map(textOf) } : {}),
      ...(isins ? { isins: listOf(isins).map(textOf) } : {}),
    }),
  ),
]
