import type { FunctionalComponent, VNode } from 'vue'
import type { Tick } from './tick'

/**
 * Draws its content anew with each tick, and nothing around it. Where no `ScripRow` does that:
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
