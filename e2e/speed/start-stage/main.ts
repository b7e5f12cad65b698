import '@/ui/design'
import { IonApp, IonContent, IonicVue } from '@ionic/vue'
import { createApp, h } from 'vue'

// The least that a page of the app's libraries and look can be: one field, and nothing behind it.
const page = () =>
  h(
    'div',
    { class: 'ion-page' },
    h(IonContent, () => h('input')),
  )
createApp(() => h(IonApp, { class: 'z' }, page))
  .use(IonicVue, { mode: 'md' })
  .mount('#app')
