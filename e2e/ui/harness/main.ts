import '@/ui/design'
import { IonicVue, menuController } from '@ionic/vue'
import { createApp } from 'vue'
import { faults } from '@/core/screen'
import * as overlays from '@/ui/overlays'
import * as stack from '@/ui/stack'
import Frame from './frame.vue'
import { log, publish, type ProbeParams } from './probe'

const reported: string[] = []
faults.report = ({ cls, method }) => reported.push(`${cls}.${method}`)
stack.trouble.report = (name) => reported.push(`open ${name}`)

declare module '@/ui/stack/routes' {
  interface Screens {
    probe: ProbeParams
    plain: stack.NoParams
    missing: stack.NoParams
    throws: stack.NoParams
    list: { pageSize?: number; total?: number }
    panes: stack.NoParams
    dates: stack.NoParams
  }
}

stack.route('probe', () => import('./probe.vue'))
stack.route('plain', () => import('./plain.vue'))
stack.route('missing', () => Promise.reject(new Error('no such file')))
stack.route('throws', () => import('./throws.vue'))
stack.route('list', () => import('./list.vue'))
stack.route('dates', () => import('./dates.vue'))
stack.route('panes', () => import('./panes.vue'))

const app = createApp(Frame)
app.use(IonicVue, {
  mode: 'md',
  hardwareBackButton: false,
  animated: !matchMedia('(prefers-reduced-motion: reduce)').matches,
})
stack.listenToBrowserBack()
app.mount('#app')

/** What the tests can call, as `window.harness`. */
export const harness = {
  ...stack,
  ...overlays,
  log,
  reported,
  publish,
  isOpen: () =>
    overlays.hasOpenOverlay() ||
    !!document.querySelector('ion-toast:not(.overlay-hidden), ion-menu.show-menu'),
  openSideMenu: () => void menuController.open(),
  names: () => [stack.depth.value, stack.current.value?.name],
}
declare global {
  interface Window {
    harness: typeof harness
  }
}
window.harness = harness
stack.root((new URLSearchParams(location.search).get('first') ?? 'probe') as 'probe', { label: 'A' })
