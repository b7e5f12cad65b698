import { loadingController } from '@ionic/vue'
import { opened, type Opened } from './opened'

/** Blocks the screen during an operation: `const end = busy(); … end.close()`. Closes by itself after `duration`. */
export const busy = ({ duration = 20_000, cssClass = '', spinner = true } = {}): Opened<void> =>
  opened(
    loadingController.create({
      duration,
      cssClass,
      spinner: spinner ? 'circular' : null,
      backdropDismiss: false,
    }),
  )
