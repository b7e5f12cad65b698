import { inject, onBeforeUnmount, onMounted } from 'vue'
import { entryKey, type Entry } from '@/ui/stack'
import { ViewModel, type Hooks } from './view-model'

interface Origin {
  params: object
  props: object
  emit: (event: string, ...args: unknown[]) => void
}

const nothing: Origin = { params: {}, props: {}, emit: () => {} }
let origin = nothing

/** Makes a screen or a widget outside a view, as tests do: `make(OrderBook, { params: { tab: 'gtd' } })`. */
export function make<T>(cls: new () => T, from: Partial<Origin> = {}): T {
  const outer = origin
  origin = { ...nothing, ...from }
  try {
    return new cls()
  } finally {
    origin = outer
  }
}

/** A screen's state and operations. `Params` is what the route hands over. */
export abstract class Screen<Params extends object = object> extends ViewModel {
  readonly params = origin.params as Readonly<Params>
}

/** A component's state and operations. `Props` and `Events` are those that the view declares. */
export abstract class Widget<
  Props extends object = object,
  Events extends { [event in keyof Events]: unknown[] } = Record<never, never[]>,
> extends ViewModel {
  readonly props = origin.props as Readonly<Props>
  private readonly send = origin.emit

  protected emit<E extends keyof Events & string>(event: E, ...args: Events[E]) {
    this.send(event, ...args)
  }
}

/** The screen behind a view. */
export function useScreen<S extends Screen & Hooks>(cls: new () => S): S {
  const entry = inject(entryKey, undefined)
  return live(make(cls, { params: entry?.params }), entry)
}

/** The widget behind a view: `const props = defineProps<P>(), emit = defineEmits<E>(), widget = useWidget(C, props, emit)`. */
export function useWidget<P extends object, W extends Widget<P> & Hooks>(
  cls: new () => W,
  props?: P,
  emit?: (event: never, ...args: never[]) => void,
): W {
  return live(make(cls, { props, emit: emit as Origin['emit'] | undefined }), inject(entryKey, undefined))
}

/** Ties an object to the component that is being set up, and to the visits of the screen around it. */
function live<T extends ViewModel & Hooks>(model: T, entry: Entry | undefined): T {
  const { lifespan } = model
  const visitor = {
    willEnter() {
      if (lifespan.phase === 'shown') return
      lifespan.enter()
      model.onWillEnter?.()
    },
    didEnter: () => void model.onDidEnter?.(),
    willLeave() {
      if (lifespan.phase !== 'shown') return
      model.onWillLeave?.()
      lifespan.leave()
    },
    back: () => model.onBack?.() === true,
  }
  model.onCreate?.()
  const part = entry?.join(visitor)
  onMounted(() => {
    if (entry) return entry.catchUp(visitor)
    visitor.willEnter()
    visitor.didEnter()
  })
  onBeforeUnmount(() => {
    part?.()
    visitor.willLeave()
    model.onDestroy?.()
    lifespan.finish()
  })
  return model
}
