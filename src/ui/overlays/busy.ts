import { loadingController } from '@ionic/vue'
import { opened, type Opened } from './opened'

/** Covers the screen while something runs: `const end = busy(); … end.close()`. It ends by itself after `duration`. */
export const busy = ({ duration = 20_000, cssClass = '', spinner = true } = {}): Opened<void> =>
  opened(
    loadingController.create({
      duration,
      cssClass,
      spinner: spinner ? 'circular' : null,
      backdropDismiss: false,
    }),
  )
