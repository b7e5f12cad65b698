import { computed, nextTick, shallowRef, toRaw } from 'vue'
import { closeWithScreen } from '@/ui/overlays/presented'
import { Entry } from './entry'
import { findRoute } from './routes'

export type Direction = 'forward' | 'back' | 'root'
/** Draws a move: both pages are there, and the leaving one goes out of view. */
type Show = (entering: Entry, leaving: Entry | undefined, direction: Direction) => Promise<unknown>

export interface Opening {
  kind: 'go' | 'root' | 'replace' | 'backTo'
  to: string
  params: object
}
type Wish = Opening | { kind: 'back'; steps: number }

const stack = shallowRef<readonly Entry[]>([])
/** Everything that has to be drawn: the stack, and during a move also what is about to be destroyed. */
export const drawn = shallowRef<readonly Entry[]>([])
export const depth = computed(() => stack.value.length)
/** The screen in view. It changes when a move begins to show. */
export const current = computed(() => stack.value.at(-1))

export const stackBelow = () => stack.value.slice(0, -1)

/** Start-up decides what is told about a screen that would not open. */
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

// Moves wait for each other, and one that fails leaves the next alone.
let queue: Promise<void> = outletReady
let waiting = 0
let latest: { wish: Wish; at: number; done: boolean } | undefined

/** Resolves when all moves asked for so far are over. */
export const settled = () => queue
export const isMoving = () => waiting > 0

export function enqueue(name: string, work: () => Promise<void>) {
  waiting++
  queue = queue
    .then(work)
    .catch((error: unknown) => trouble.report(name, error))
    .finally(() => waiting--)
  return queue
}

export function ask(wish: Wish) {
  if (isSecondTap(wish)) return
  const asked = { wish, at: Date.now(), done: false }
  latest = asked
  void enqueue(wish.kind === 'back' ? 'back' : wish.to, async () => {
    try {
      await (wish.kind === 'back' ? pop(wish.steps) : open(wish))
      asked.done = true
    } catch (error) {
      // A second try is not a second tap.
      if (latest === asked) latest = undefined
      throw error
    }
  })
}

/** Fingers tap twice: the same wish again, while the first is under way or was only just asked, is one wish. */
function isSecondTap(wish: Wish) {
  if (!latest || !alike(latest.wish, wish)) return false
  return !latest.done || (wish.kind !== 'back' && Date.now() - latest.at < 400)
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

async function open(wish: Opening) {
  const name = wish.to
  const above = [...stack.value].reverse().findIndex((entry) => entry.name === name)
  if (wish.kind === 'backTo' && above >= 0) return pop(above)
  try {
    const route = findRoute(name)
    const load = route?.load ?? (() => import('./unknown.vue'))
    const entering = new Entry(route?.name ?? name, wish.params, (await load()).default)
    if (wish.kind === 'go' || wish.kind === 'backTo') await change([...stack.value, entering], 'forward')
    else await change([...(wish.kind === 'replace' ? stack.value.slice(0, -1) : []), entering], 'root')
  } catch (error) {
    // Something must stand there, and it must offer a second try.
    if (stack.value.length === 0)
      await change([new Entry(name, wish, (await import('./failed.vue')).default)], 'root')
    throw error
  }
}

function pop(steps: number) {
  const after = stack.value.slice(0, Math.max(1, stack.value.length - steps))
  return after.length < stack.value.length ? change(after, 'back') : Promise.resolve()
}

/** Makes `after` the stack. Whatever it no longer holds is destroyed once it is out of sight. */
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
