import { toRaw, watch } from 'vue'
import { clsConstants as c } from '@/core/constants'
import { forgetReplies } from '@/core/http/reply-cache'
import { safely } from '@/core/screen/guard'
import type { Lifespan } from '@/core/screen/lifespan'
import { g } from '@/core/state'
import { indianDay, untilIndianMidnight } from '@/platform/indian-time'

// The only file that knows when something about the account is out of date. Screens say what they show, and it runs
// their load again; data that all screens share (account-data.ts) asks here whether it is still current.

export type Subject =
  | 'orders'
  | 'fills'
  | 'positions'
  | 'holdings'
  | 'balances'
  | 'funds'
  | 'mandates'
  | 'bids'
  | 'markets'
  | 'day'

type Cause = 'order' | 'trade' | 'conversion' | 'sent' | 'session' | 'back' | 'newDay'

const all = (...delays: number[]): Record<Subject, number[]> => ({
  orders: delays,
  fills: delays,
  positions: delays,
  holdings: delays,
  balances: delays,
  funds: delays,
  mandates: delays,
  bids: delays,
  markets: [],
  day: [],
})

/** Milliseconds until the gateway's lists show it. */
const delays: Record<Cause, Partial<Record<Subject, number[]>>> = {
  order: { orders: [2000], balances: [2000] },
  trade: { fills: [5000], positions: [1000], holdings: [1000], balances: [1000] },
  conversion: { positions: [0, 1500], holdings: [1500], balances: [1500] },
  /** By this phone, unless it was refused. */
  sent: all(2000),
  /** A market has opened or closed. */
  session: { markets: [0] },
  /** The app is in view again, the network is back, or the message socket has connected again. */
  back: { ...all(0), markets: [0] },
  newDay: { ...all(0), markets: [0], day: [0] },
}

const causes: Record<string, Cause> = {
  [c.VEDI_MESSAGETYPE_ORDER]: 'order',
  [c.VEDI_MESSAGETYPE_GTD_ORDER]: 'order',
  [c.VEDI_MESSAGETYPE_TRADE]: 'trade',
  [c.VEDI_MESSAGETYPE_POS_CONV]: 'conversion',
}

/** The message socket brings events only once the server has accepted its login. */
export const SOCKET_LOGIN_MS = 500
/** Long enough for the socket to connect after a return. When it doesn't, the lists are read without it. */
const NO_SOCKET_MS = 2000
/** How often each subject has changed. It counts at the event, and again when the gateway should show it. */
const counts = new Map<Subject, number>()
const count = (subject: Subject) => counts.set(subject, (counts.get(subject) ?? 0) + 1)

/** Grows with every change of these subjects: whoever has seen a lower number holds outdated data. */
export function changesOf(subjects: readonly Subject[]) {
  follow()
  return subjects.reduce((sum, subject) => sum + (counts.get(subject) ?? 0), 0)
}

const watchers = new Set<Reloading>()

function report(cause: Cause) {
  // Replies are kept to draw a list at once; they would bring back what has just changed.
  forgetReplies(g.VirtualDirectory + g.Transactional)
  // The side menu shows no buying power from before an order. A return alone has probably changed nothing.
  if (delays[cause].balances && cause !== 'back') g.User.totalBuyingPower = undefined
  for (const [subject, times] of Object.entries(delays[cause]) as [Subject, number[]][]) {
    if (!times.length) continue
    count(subject)
    for (const time of times) if (time) setTimeout(() => count(subject), time)
  }
  for (const one of watchers) one.expect(cause)
}

/** Call it when something was sent that moves money or changes an order, outside `send`: a payment on an outside page. */
export const reportSent = () => report('sent')

let returning: { timer: ReturnType<typeof setTimeout>; at: number } | undefined
/** A return is told by up to three signals, and loads once. */
function comeBack(milliseconds: number, isLast = false) {
  const at = Date.now() + milliseconds
  if (returning && !isLast && returning.at <= at) return
  clearTimeout(returning?.timer)
  const timer = setTimeout(() => {
    returning = undefined
    report(isNewDay() ? 'newDay' : 'back')
  }, milliseconds)
  returning = { timer, at }
}

let today = ''
function isNewDay() {
  const before = today
  today = indianDay()
  return before !== today
}

let isFollowing = false
let wasConnected: object | undefined
/** When each user's first screen opened. */
const beginnings = new WeakMap<object, number>()

/** Begins with the first screen of a session that shows something of the account. */
function follow() {
  if (isFollowing) return
  isFollowing = true
  today = indianDay()
  if (g.isSocketIOConnected) wasConnected = toRaw(g.User)
  const { pubsub } = g
  pubsub.subscribe('ONLINE_TRANS_MESSAGE', ({ MessageType }) => {
    const cause = causes[MessageType]
    if (cause) report(cause)
  })
  pubsub.subscribe('MKTSTATUSRES', ({ ResponseString }) => {
    // Prices may run before a login, when there are no order rules yet.
    if (g.ExchManager?.hearMarketStatus(ResponseString)) report('session')
  })
  pubsub.subscribe('APPRESUME', () => comeBack(NO_SOCKET_MS))
  pubsub.subscribe('NW:SWITCH', (isOnline) => {
    if (isOnline) comeBack(NO_SOCKET_MS)
  })
  watch(
    () => g.isSocketIOConnected,
    (isUp) => {
      if (!isUp) return
      // The first connection belongs to the login, whose screens are loading anyway, unless it comes late.
      const user = toRaw(g.User)
      const isLate = Date.now() - (beginnings.get(user) ?? Infinity) > NO_SOCKET_MS
      if (wasConnected === user || isLate) comeBack(SOCKET_LOGIN_MS, true)
      wasConnected = user
    },
    { flush: 'sync' },
  )
  const waitForMidnight = () =>
    setTimeout(() => {
      // A return that is under way finds the new day itself.
      if (!returning && isNewDay()) report('newDay')
      waitForMidnight()
    }, untilIndianMidnight() + 1000)
  waitForMidnight()
}

/** Whose data it is: a screen, a widget, or a part of one that has its lifespan. */
interface Owner {
  lifespan: Lifespan
}

class Reloading {
  /** The delays that are running, each with the time of its last event. The first event of a burst starts one. */
  private readonly waiting = new Map<number, number>()
  private running?: Promise<void>
  private isOutdated = false

  constructor(
    private readonly owner: Owner,
    private readonly subjects: () => readonly Subject[],
    private readonly load: () => Promise<unknown>,
  ) {}

  expect(cause: Cause) {
    const times = this.subjects().flatMap((subject) => delays[cause][subject] ?? [])
    for (const time of times) {
      const isWaiting = this.waiting.has(time)
      this.waiting.set(time, Date.now())
      if (!isWaiting) this.wait(time)
    }
  }

  private wait(time: number) {
    setTimeout(() => {
      // The lists may not show an event of the last moments yet, and no later one might come: they are read once more.
      // Should the clock have been set back meanwhile, the difference is negative until it has caught up.
      const isShown = Math.abs(Date.now() - (this.waiting.get(time) ?? 0)) >= time / 2
      if (isShown) this.waiting.delete(time)
      else this.wait(time)
      if (this.owner.lifespan.phase === 'shown') void safely('Changes', 'reload', undefined, this.run)
    }, time)
  }

  /** A slow load is left to finish and then repeated: starting again with every event would never show a reply. */
  readonly run = (): Promise<void> => {
    if (this.running) {
      this.isOutdated = true
      return this.running
    }
    const finish = async () => {
      let loading: Promise<unknown>
      do {
        this.isOutdated = false
        loading = this.load()
        await Promise.allSettled([loading])
      } while (this.isOutdated && !this.owner.lifespan.isAway)
      this.running = undefined
      // A failure that a repeat has followed concerns nobody.
      await loading
    }
    return (this.running = finish())
  }
}

/**
 * Returns `load`. While the screen is shown, it also runs by itself when one of the subjects has changed. A covered
 * screen loads nothing: it calls the returned function when it is entered again, as for pulling down.
 *
 *     readonly refresh = keepFresh(this, () => ['positions', 'holdings'], this.load)
 *     onWillEnter() { return this.refresh() }
 */
export function keepFresh(
  owner: Owner,
  subjects: () => readonly Subject[],
  load: () => Promise<unknown>,
): () => Promise<void> {
  follow()
  const user = toRaw(g.User)
  if (!beginnings.has(user)) beginnings.set(user, Date.now())
  const reloading = new Reloading(owner, subjects, load)
  owner.lifespan.begin(() => {
    watchers.add(reloading)
    return () => watchers.delete(reloading)
  })
  return reloading.run
}

/** The same for what only a night makes old: entering the screen again loads nothing on the same day. */
export function keepToday(owner: Owner, load: () => Promise<unknown>) {
  const subjects = ['day'] as const
  let seen = changesOf(subjects)
  return keepFresh(
    owner,
    () => subjects,
    async () => {
      const now = changesOf(subjects)
      if (now === seen) return
      seen = now
      await load()
    },
  )
}
