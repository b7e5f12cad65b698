import { defineAsyncComponent, defineComponent, type Component } from 'vue'
import { toast } from '@/ui/overlays'

// Panels that other folders bring: they appear here as soon as their files are there. A panel is drawn over the
// screen and says with an event when it is done.

const files = import.meta.glob<{ default: Component }>([
  '../../ordercart/**/select-ordercart.component.vue',
  '../../mutualfunds/**/mf-orderentry.component.vue',
])

type Part = 'select-ordercart' | 'mf-orderentry'

const notThereYet = defineComponent({
  emits: ['closeEvent', 'messageEvent'],
  setup(_, { emit }) {
    toast('This part of the app is still being built.')
    emit('closeEvent')
    emit('messageEvent')
    return () => null
  },
})

export function panel(part: Part): Component {
  const load = Object.entries(files).find(([file]) => file.endsWith(`/${part}.component.vue`))?.[1]
  return load ? defineAsyncComponent(load) : notThereYet
}
