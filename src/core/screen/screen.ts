import { inject, onBeforeUnmount, onMounted } from 'vue'
import { entryKey, type Entry } from '@/ui/stack'
import { safely } from './guard'
import { ViewModel, type Hooks } from './view-model'

interface Origin {
  params: object
  props: object
  emit: (event: string, ...args: unknown[]) => void
}

const noOrigin: Origin = { params: {}, props: {}, emit: () => {} }
let origin = noOrigin

/** Creates a screen or a widget outside a view, as tests do: `make(OrderBook, { params: { tab: 'gtd' } })`. */
export function make<T>(cls: new () => T, from: Partial<Origin> = {}): T {
  const outer = origin
  origin = { ...noOrigin, ...from }
  try {
    return new cls()
  } finally {
    origin = outer
  }
}

/** A screen's state and operations. `Params` is what the route passes in. */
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

/** Creates the screen class of a view. */
export function useScreen<S extends Screen & Hooks>(cls: new () => S): S {
  const entry = inject(entryKey, undefined)
  return attach(make(cls, { params: entry?.params ?? {} }), entry)
}

/** Creates the widget class of a view: `const props = defineProps<P>(), emit = defineEmits<E>(), widget = useWidget(C, props, emit)`. */
export function useWidget<P extends object, W extends Widget<P> & Hooks>(
  cls: new () => W,
  props?: P,
  emit?: (event: never, ...args: never[]) => void,
): W {
  return attach(make(cls, { props, emit: emit as Origin['emit'] | undefined }), inject(entryKey, undefined))
}

/** Connects a model's hooks to the component that is being set up, and to the screen that contains it. */
function attach<T extends ViewModel & Hooks>(model: T, entry: Entry | undefined): T {
  const { lifespan } = model
  // A hook that fails must not stop the navigation, nor the clean-up after it.
  const run = (hook: keyof Hooks) =>
    safely<unknown>(model.constructor.name, hook, undefined, () => model[hook]?.())
  const visitor = {
    willEnter() {
      if (lifespan.phase === 'shown') return
      lifespan.enter()
      void run('onWillEnter')
    },
    didEnter: () => void run('onDidEnter'),
    willLeave() {
      if (lifespan.phase !== 'shown') return
      void run('onWillLeave')
      lifespan.leave()
    },
    back: () => run('onBack') === true,
  }
  void run('onCreate')
  const leaveEntry = entry?.join(visitor)
  onMounted(() => {
    if (entry) return entry.catchUp(visitor)
    visitor.willEnter()
    visitor.didEnter()
  })
  onBeforeUnmount(() => {
    leaveEntry?.()
    visitor.willLeave()
    void run('onDestroy')
    lifespan.finish()
  })
  return model
}
