import {
  computed,
  defineComponent,
  h,
  inject,
  provide,
  type InjectionKey,
  type Ref,
  type VNodeChild,
} from 'vue'

interface Props<T> {
  item: T
  index: number
  draw?: (row: { item: T; index: number }) => unknown
  measure: (element: unknown) => void
  canBeSeen: (index: number) => boolean
}

const inView: InjectionKey<Readonly<Ref<boolean>>> = Symbol('whether the row around a component can be seen')

/** A list draws some rows beyond both edges, where no price has to move. Outside a list all counts as seen. */
export const useInView = (): { readonly value: boolean } => inject(inView, undefined) ?? { value: true }

/**
 * Draws one row. What the row reads is noted here and not in the list, so a new price draws one row again instead
 * of all that are in view. It takes the list's slot as a property: given as a slot, all rows would be drawn anew
 * whenever one comes or goes.
 */
export const ListItem = defineComponent(
  <T>(props: Props<T>) => {
    provide(
      inView,
      computed(() => props.canBeSeen(props.index)),
    )
    return () => {
      const { item, index, draw, measure } = props
      return h('li', { ref: measure, 'data-index': index }, [draw?.({ item, index }) as VNodeChild])
    }
  },
  // eslint-disable-next-line vue/require-prop-types -- `Props` has them
  { props: ['item', 'index', 'draw', 'measure', 'canBeSeen'] },
)
