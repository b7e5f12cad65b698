import '@/platform/display/older-web-views'
import '@/platform/network' // in a browser the network is simulated, which must begin before anybody uses it
import '@/ui/design'
import { IonicVue } from '@ionic/vue'
import { createApp } from 'vue'
import { reportFaultsToLog } from '@/core/log'
import { faults, reportOnce, silenceReportedFaults } from '@/core/screen'
import { lifecycle } from '@/platform/lifecycle'
import { onPhone } from '@/platform/runtime'
import { dropImpatientTaps, toast } from '@/ui/overlays'
import { goByName, listenToBrowserBack, pressBack, route, trouble, type NoParams } from '@/ui/stack'
import App from './app.vue'
import './shell/start/first-screens'
import { launch } from './shell/start/launch'

// Each folder registers its own screens.
import.meta.glob('./**/*.routes.ts', { eager: true })

reportFaultsToLog()
dropImpatientTaps()
silenceReportedFaults(window)
trouble.report = (name, error) => {
  faults.report({ cls: 'stack', method: name, error })
  toast('This page could not be opened.')
}

const app = createApp(App)
// The back key is ours: Ionic would close screens below a toast or a busy overlay.
app.use(IonicVue, {
  mode: 'md',
  hardwareBackButton: false,
  animated: !matchMedia('(prefers-reduced-motion: reduce)').matches,
})
app.config.errorHandler = (error, instance, info) =>
  reportOnce({ cls: instance?.$options.__name ?? 'app', method: info, error })

lifecycle.onBack(pressBack)
// The simulated device's key: what it has drawn over the app closes first.
if (!onPhone) listenToBrowserBack(window.phone?.back)
app.mount('#app')

declare module '@/ui/stack/routes' {
  interface Screens {
    routes: NoParams
  }
}

// Developers may begin with the screen that stands behind "#", or with "#routes", a list of all screens.
const asked = import.meta.env.DEV && decodeURIComponent(location.hash.slice(1))
if (asked === 'routes') route('routes', () => import('./ui/stack/routes.vue'))
if (asked) goByName(asked)
else void launch()
