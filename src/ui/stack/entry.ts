import { inject, type Component, type InjectionKey } from 'vue'

/** Something in a screen that wants to know when the screen comes and goes: the screen itself, or a widget in it. */
export interface Visitor {
  willEnter(): void
  didEnter(): void
  willLeave(): void
  /** The back key: true when it has been used up. */
  back(): boolean
}

let lastId = 0

/** One screen in the stack. The same route may stand there several times. */
export class Entry {
  readonly id = ++lastId
  /** The page's element, once it has been drawn. */
  element?: HTMLElement
  /** What the screen threw before it could be shown. */
  failure?: unknown
  private phase: 'made' | 'entering' | 'entered' | 'left' = 'made'
  private readonly visitors = new Set<Visitor>()

  constructor(
    readonly name: string,
    readonly params: object,
    readonly component: Component,
  ) {}

  /** The answer takes the visitor out again. */
  join(visitor: Visitor): () => void {
    this.visitors.add(visitor)
    return () => this.visitors.delete(visitor)
  }

  /** Tells a visitor that came while the screen is already in view. */
  catchUp(visitor: Visitor) {
    if (this.phase === 'entering' || this.phase === 'entered') visitor.willEnter()
    if (this.phase === 'entered') visitor.didEnter()
  }

  willEnter() {
    this.phase = 'entering'
    this.visitors.forEach((visitor) => visitor.willEnter())
  }

  didEnter() {
    this.phase = 'entered'
    this.visitors.forEach((visitor) => visitor.didEnter())
  }

  willLeave() {
    this.phase = 'left'
    this.visitors.forEach((visitor) => visitor.willLeave())
  }

  /** Out of sight, but alive. */
  hide() {
    this.element?.classList.add('ion-page-hidden')
    this.element?.setAttribute('aria-hidden', 'true')
  }

  /** Asks what was opened last first, the screen itself at the end. */
  back() {
    return [...this.visitors].reverse().some((visitor) => visitor.back())
  }
}

export const entryKey: InjectionKey<Entry> = Symbol('the screen around a component')

/** What was handed over to the screen around this component. */
export const useParams = <Params extends object>() => (inject(entryKey)?.params ?? {}) as Readonly<Params>
