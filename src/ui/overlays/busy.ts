// Whatever is imported from @ionic/vue joins the first download, and no first screen needs this overlay.
import { loadingController } from '@ionic/core/components'
import { defineCustomElement } from '@ionic/core/components/ion-loading.js'
import { opened, type Opened } from './opened'

/** Blocks the screen during an operation: `const end = busy(); … end.close()`. Closes by itself after `duration`. */
export function busy({ duration = 20_000, cssClass = '', spinner = true } = {}): Opened<void> {
  defineCustomElement()
  return opened(
    loadingController.create({
      duration,
      cssClass,
      spinner: spinner ? 'circular' : null,
      backdropDismiss: false,
    }),
  )
}
