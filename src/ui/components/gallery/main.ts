/**
 * The catalogue of all components, for developers: `npm run dev`, then /src/ui/components/gallery/ in the browser. It has a
 * page for each `*.gallery.vue` in the tree and is no part of the app.
 */
import '@/ui/design'
import { IonicVue } from '@ionic/vue'
import { createApp } from 'vue'
import Gallery from './gallery.vue'

createApp(Gallery).use(IonicVue, { mode: 'md' }).mount('#app')
