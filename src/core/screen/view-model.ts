import { markRaw, watch } from 'vue'
import type { Handler, Topic } from '@/core/events'
import { g } from '@/core/state'
import { safely } from './guard'
import { Lifespan } from './lifespan'
import { Model } from './model'

/**
 * The lifecycle hooks of a screen or a widget. A widget's hooks run with those of the screen that contains it. A widget
 * that is mounted later, or outside any screen, gets the hooks that it has missed as soon as it is mounted.
 */
export interface Hooks {
  /** Before the first render. */
  onCreate?(): unknown
  /** Each time it comes into view: the first time, and when the screen above it closes. */
  onWillEnter?(): unknown
  /** After the transition. */
  onDidEnter?(): unknown
  /** Each time it goes out of view, also when another screen opens above it. */
  onWillLeave?(): unknown
  onDestroy?(): unknown
  /** The back key: returns true when it has handled the key. */
  onBack?(): boolean
}

/**
 * `listen`, `after`, `every` and `observe` clean up by themselves. Called in `onCreate` (before its first `await`) they
 * last as long as the object; called later they end when the screen is left. Each returns a function that cancels it.
 */
export abstract class ViewModel extends Model {
  readonly lifespan = markRaw(new Lifespan())

  protected listen<T extends Topic>(topic: T, handler: Handler<T>) {
    const bound = this.bound(handler as (...payload: unknown[]) => unknown, topic) as Handler<T>
    return this.lifespan.begin(() => {
      g.pubsub.subscribe(topic, bound)
      return () => g.pubsub.unsubscribe(topic, bound)
    })
  }

  protected after(milliseconds: number, work: () => unknown) {
    return this.lifespan.after(milliseconds, this.bound(work, 'after'))
  }

  protected every(milliseconds: number, work: () => unknown) {
    return this.lifespan.begin(() => {
      const timer = setInterval(this.bound(work, 'every'), milliseconds)
      return () => clearInterval(timer)
    })
  }

  /** Runs `work` whenever the value of `source` changes, for example a property that the parent sets. */
  protected observe<T>(source: () => T, work: (now: T, before: T) => unknown) {
    return this.lifespan.begin(() => watch(source, this.bound(work, 'observe')))
  }

  /** Nobody waits for a callback, so its failure ends here. That of an inline function is reported under `name`. */
  private bound<A extends unknown[]>(work: (...args: A) => unknown, name: string) {
    return (...args: A) => safely(this.constructor.name, name, undefined, () => work.apply(this, args))
  }
}
