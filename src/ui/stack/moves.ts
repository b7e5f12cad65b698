import { computed, nextTick, shallowRef, toRaw, watch } from 'vue'
import { closeWhenCovered, closeWithScreen, topOverlay } from '@/ui/overlays/presented'
import { Entry } from './entry'
import { findRoute } from './routes'

export type Direction = 'forward' | 'back' | 'root'
/** Animates a move. Both pages are already rendered; the leaving one ends up hidden. */
type Show = (entering: Entry, leaving: Entry | undefined, direction: Direction) => Promise<unknown>

export interface Opening {
  kind: 'go' | 'root' | 'replace' | 'backTo'
  to: string
  params: object
  /** From outside the app: no record comes with it. */
  isByName?: boolean
}
type Move = Opening | { kind: 'back'; steps: number }

const stack = shallowRef<readonly Entry[]>([])
/** The entries to render: the stack, plus during a move the entries that are about to be destroyed. */
export const drawn = shallowRef<readonly Entry[]>([])
export const depth = computed(() => stack.value.length)
/** The screen in view. It changes when a move's transition starts. */
export const current = computed(() => stack.value.at(-1))

export const stackBelow = () => stack.value.slice(0, -1)

/** Reports a screen that could not be opened. Start-up replaces `report` with the remote log and a toast. */
export const trouble = {
  report(name: string, error: unknown) {
    console.error(`The screen "${name}" could not be opened.`, error)
  },
}

let show: Show
let outletIsReady: () => void
const outletReady = new Promise<void>((resolve) => (outletIsReady = resolve))
export function showWith(outlet: Show) {
  show = outlet
  outletIsReady()
}

// Moves run one after another. A failed move does not affect the next.
let queue: Promise<void> = outletReady
let waiting = 0
let latest: { move: Move; at: number; done: boolean } | undefined

/** Resolves when all moves requested so far have finished. */
export const settled = () => queue
export const isMoving = () => waiting > 0

/**
 * Closes the sheets of the screen in view as soon as the next one covers it, except those whose outcome the user has
 * yet to read. Earlier, the screen would take that for the user's closing, and could go back from the one that is
 * opening. To be called after the move was requested.
 */
export function closeSheetsWhenCovered() {
  const stop = watch(current, () => {
    stop()
    closeWhenCovered()
  })
  void settled().then(stop)
}

/**
 * Returns a function that tells whether the user still has the same before them: the screen, and the sheet, dialog or
 * menu above it. What a reply opens must not cover what they have gone on to.
 */
export function whileInFront() {
  const [screen, above] = [current.value, topOverlay()]
  return () => screen === current.value && above === topOverlay()
}

export function enqueue(name: string, work: () => Promise<void>) {
  waiting++
  queue = queue
    .then(work)
    .catch((error: unknown) => trouble.report(name, error))
    .finally(() => waiting--)
  return queue
}

export function ask(move: Move) {
  if (isSecondTap(move)) return
  const asked = { move, at: Date.now(), done: false }
  latest = asked
  void enqueue(move.kind === 'back' ? 'back' : move.to, async () => {
    try {
      await (move.kind === 'back' ? pop(move.steps) : open(move))
      asked.done = true
    } catch (error) {
      // A retry after a failure must not be dropped as a double tap.
      if (latest === asked) latest = undefined
      throw error
    }
  })
}

/** True when the same move is still running or was requested a moment ago, as after a double tap. */
function isSecondTap(move: Move) {
  if (!latest || !alike(latest.move, move)) return false
  return !latest.done || (move.kind !== 'back' && Date.now() - latest.at < 400)
}

function alike(a: unknown, b: unknown, deep = 5): boolean {
  const [one, other] = [toRaw(a), toRaw(b)] as [Record<string, unknown>, Record<string, unknown>]
  if (Object.is(one, other)) return true
  if (typeof one !== 'object' || typeof other !== 'object' || !one || !other || deep === 0) return false
  const keys = Object.keys(one)
  return (
    keys.length === Object.keys(other).length && keys.every((key) => alike(one[key], other[key], deep - 1))
  )
}

async function open(move: Opening) {
  const name = move.to
  const above = [...stack.value].reverse().findIndex((entry) => entry.name === name)
  if (move.kind === 'backTo' && above >= 0) return pop(above)
  try {
    const found = findRoute(name)
    const route = move.isByName && found?.kind === 'needsRecord' ? undefined : found
    const load = route?.load ?? (() => import('./unknown.vue'))
    const entering = new Entry(route?.name ?? name, move.params, (await load()).default)
    if (move.kind === 'go' || move.kind === 'backTo') await change([...stack.value, entering], 'forward')
    else await change([...(move.kind === 'replace' ? stack.value.slice(0, -1) : []), entering], 'root')
  } catch (error) {
    // The stack must not stay empty, so show a page that offers a retry.
    if (stack.value.length === 0)
      await change([new Entry(name, move, (await import('./failed.vue')).default)], 'root')
    throw error
  }
}

function pop(steps: number) {
  const after = stack.value.slice(0, Math.max(1, stack.value.length - steps))
  return after.length < stack.value.length ? change(after, 'back') : Promise.resolve()
}

/** Makes `after` the stack. Entries that it no longer holds are destroyed after the transition. */
export async function change(after: readonly Entry[], direction: Direction, draw = show) {
  const before = stack.value
  const leaving = before.at(-1)
  const entering = after.at(-1)!
  drawn.value = [...new Set([...before, ...after])]
  await nextTick()
  if (entering.failure !== undefined || !entering.element) {
    drawn.value = before
    throw entering.failure ?? new Error('It drew nothing.')
  }
  if (direction === 'root') closeWithScreen()
  stack.value = after
  leaving?.willLeave()
  entering.willEnter()
  await draw(entering, leaving, direction)
  drawn.value = after
  entering.didEnter()
  await nextTick()
}
