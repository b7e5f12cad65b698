import '@/ui/design'
import { IonicVue } from '@ionic/vue'
import { createApp } from 'vue'
import { faults } from '@/core/screen'
import { listenToBrowserBack, root, route, trouble } from '@/ui/stack'
import App from './app.vue'

import.meta.glob('./**/*.routes.ts', { eager: true })

const app = createApp(App)
app.use(IonicVue, { mode: 'md', hardwareBackButton: false })
app.config.errorHandler = (error, instance, info) =>
  faults.report({ cls: instance?.$options.__name ?? 'app', method: info, error })
trouble.report = (name, error) => faults.report({ cls: 'stack', method: name, error })
listenToBrowserBack()
app.mount('#app')

// Until there is a start-up screen, developers begin with a list of all screens.
root(route('routes', () => import('./ui/stack/routes.vue')))
