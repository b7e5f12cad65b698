/* eslint-disable vue/one-component-per-file -- the page belongs to the outlet */
import { defineCustomElement } from '@ionic/core/components/ion-router-outlet.js'
import { defineComponent, h, onErrorCaptured, onMounted, provide, shallowRef, type PropType } from 'vue'
import { entryKey, type Entry } from './entry'
import { depth, drawn, showWith, type Direction } from './moves'
import { letSwipeBack } from './swipe'

/** The page around a screen's view. */
const Page = defineComponent({
  props: { entry: { type: Object as PropType<Entry>, required: true } },
  setup(props) {
    const { entry } = props
    provide(entryKey, entry)
    onErrorCaptured((error, instance) => {
      // Only the screen itself, and only before it was shown: a broken widget costs the widget, not the page.
      if (entry.element || instance?.$.type !== entry.component) return
      entry.failure = error ?? new Error('It failed.')
      return false
    })
    const keep = (element: unknown) => {
      if (element) entry.element = element as HTMLElement
    }
    return () => h('div', { class: 'ion-page ion-page-invisible', ref: keep }, h(entry.component))
  },
})

/**
 * A field of the previous screen leaves its caret behind, and the browser then searches for it in every frame, which
 * slows scrolling. A field that has the focus elsewhere keeps its caret: without it, typing would stop working.
 */
function clearSelection(leaving: Entry) {
  const focused = document.activeElement
  if (focused?.matches('input, textarea') && !leaving.element?.contains(focused)) return
  getSelection()?.removeAllRanges()
}

/** Holds the screens. Ionic animates the transitions; `moves` decides which screens exist. */
export default defineComponent({
  setup() {
    defineCustomElement()
    const outlet = shallowRef<HTMLIonRouterOutletElement>()

    async function show(entering: Entry, leaving: Entry | undefined, direction: Direction) {
      // The first screen needs no transition; Ionic would spend two frames on one.
      if (!leaving) return entering.element!.classList.remove('ion-page-invisible')
      await outlet.value!.commit(entering.element!, leaving.element, {
        duration: direction === 'root' ? 0 : undefined,
        direction: direction === 'root' ? undefined : direction,
        showGoBack: depth.value > 1,
      })
      leaving.hide()
      clearSelection(leaving)
    }

    onMounted(() => {
      showWith(show)
      letSwipeBack(outlet.value!)
    })
    return () =>
      h(
        'ion-router-outlet',
        { ref: outlet },
        drawn.value.map((entry) => h(Page, { key: entry.id, entry })),
      )
  },
})
