import type { FunctionalComponent, VNode } from 'vue'
import type { Tick } from './tick'

/**
 * Re-renders only its own content on each tick. For prices outside a `ScripRow`:
 *
 *     <Ticking :tick="page.quotes.tick(row.scripDet)" v-slot="price">
 *       <Price :value="price.LTP" :tint="price.BGChangeCSS" />
 *     </Ticking>
 */
export const Ticking: FunctionalComponent<
  { tick: Tick },
  Record<string, never[]>,
  { default(tick: Tick): VNode[] }
> = ({ tick }, { slots }) => slots.default(tick)
Ticking.props = ['tick']
