import '@/ui/design'
import { IonicVue } from '@ionic/vue'
import { createApp } from 'vue'
import { reportFaultsToLog } from '@/core/log'
import { faults } from '@/core/screen'
import { lifecycle } from '@/platform/lifecycle'
import { onPhone } from '@/platform/runtime'
import { toast } from '@/ui/overlays'
import { listenToBrowserBack, pressBack, root, route, trouble } from '@/ui/stack'
import App from './app.vue'

// Each folder announces its own screens.
import.meta.glob('./**/*.routes.ts', { eager: true })

reportFaultsToLog()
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
  faults.report({ cls: instance?.$options.__name ?? 'app', method: info, error })

lifecycle.onBack(pressBack)
if (!onPhone) listenToBrowserBack()
app.mount('#app')

// Until there is a start-up screen, developers begin with a list of all screens, or with the one behind "#".
const asked = import.meta.env.DEV && decodeURIComponent(location.hash.slice(1))
if (asked) root(asked)
else root(route('routes', () => import('./ui/stack/routes.vue')))
