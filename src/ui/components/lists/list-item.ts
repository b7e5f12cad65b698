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
  fixedHeight?: number
  measure: (element: unknown) => void
  canBeSeen: (index: number) => boolean
}

const inView: InjectionKey<Readonly<Ref<boolean>>> = Symbol('whether the row around a component can be seen')

/** A list draws some rows beyond both edges, where prices need not update. Outside a list this is always true. */
export const useInView = (): { readonly value: boolean } => inject(inView, undefined) ?? { value: true }

/**
 * Renders one row. The row's dependencies are tracked here and not in the list, so a new price re-renders one row
 * instead of all. It takes the list's slot as a prop: passed as a slot, all rows would re-render whenever one is
 * added or removed.
 */
export const ListItem = defineComponent(
  <T>(props: Props<T>) => {
    provide(
      inView,
      computed(() => props.canBeSeen(props.index)),
    )
    return () => {
      const { item, index, draw, fixedHeight, measure } = props
      // A minimum, so that a row that outgrows its declared height is not cut off.
      const style = fixedHeight ? { minHeight: `${fixedHeight}px` } : undefined
      return h('li', { ref: fixedHeight ? undefined : measure, style, 'data-index': index }, [
        draw?.({ item, index }) as VNodeChild,
      ])
    }
  },
  // eslint-disable-next-line vue/require-prop-types -- `Props` has them
  { props: ['item', 'index', 'draw', 'fixedHeight', 'measure', 'canBeSeen'] },
)
