/*
 * Mounts a Vue app in Ionic's frame, with a menu and a single page. Capacitor, the modal and the
 * toasts are assigned to window, so the bundler has to keep them although the page doesn't use
 * them.
 */
import '@/ui/design'
import { Capacitor } from '@capacitor/core'
import { defineCustomElement } from '@ionic/core/components/ion-router-outlet.js'
import { IonApp, IonContent, IonicVue, IonMenu, IonModal, toastController } from '@ionic/vue'
import { createApp, h } from 'vue'

// The app's libraries, styles and page frame, with one input field.

Object.assign(window, { Capacitor, IonModal, toastController })
// The outlet is created by its tag name, so the element is registered before mounting.
defineCustomElement()
const page = () =>
  h('ion-router-outlet', { id: 'screens' }, [
    h(
      'div',
      { class: 'ion-page' },
      h(IonContent, () => h('input', { placeholder: 'Nothing' })),
    ),
  ])
createApp(() => h(IonApp, { class: 'z' }, () => [h(IonMenu, { contentId: 'screens' }), page()]))
  .use(IonicVue, { mode: 'md' })
  .mount('#app')
