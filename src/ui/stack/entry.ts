import { inject, type Component, type InjectionKey } from 'vue'

/** Receives a screen's lifecycle events: the screen's own class, or a widget in it. */
export interface LifecycleListener {
  willEnter(): void
  didEnter(): void
  willLeave(): void
  /** Returns true when it has handled the back key. */
  back(): boolean
}

let lastId = 0

/** One screen in the stack. The same route can be in the stack several times. */
export class Entry {
  readonly id = ++lastId
  /** The page's element, once it has been rendered. */
  element?: HTMLElement
  /** What the screen threw before it could be shown. */
  failure?: unknown
  private phase: 'made' | 'entering' | 'entered' | 'left' = 'made'
  private readonly listeners = new Set<LifecycleListener>()

  constructor(
    readonly name: string,
    readonly params: object,
    readonly component: Component,
  ) {}

  /** Adds a listener. Returns a function that removes it. */
  join(listener: LifecycleListener): () => void {
    this.listeners.add(listener)
    return () => this.listeners.delete(listener)
  }

  /** Replays the enter events for a listener that was added after the screen came into view. */
  catchUp(listener: LifecycleListener) {
    if (this.phase === 'entering' || this.phase === 'entered') listener.willEnter()
    if (this.phase === 'entered') listener.didEnter()
  }

  willEnter() {
    this.phase = 'entering'
    this.listeners.forEach((listener) => listener.willEnter())
  }

  didEnter() {
    this.phase = 'entered'
    this.listeners.forEach((listener) => listener.didEnter())
  }

  willLeave() {
    this.phase = 'left'
    this.listeners.forEach((listener) => listener.willLeave())
  }

  /** Hides the page without destroying it. */
  hide() {
    this.element?.classList.add('ion-page-hidden')
    this.element?.setAttribute('aria-hidden', 'true')
  }

  /** Offers the back key to the listeners, newest first, so the screen itself is asked last. */
  back() {
    return [...this.listeners].reverse().some((listener) => listener.back())
  }
}

export const entryKey: InjectionKey<Entry> = Symbol('the screen around a component')

/** Returns the parameters of the screen that contains this component. */
export const useParams = <Params extends object>() => (inject(entryKey)?.params ?? {}) as Readonly<Params>
