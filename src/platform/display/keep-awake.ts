import { plugin } from '../plugin'
import { onPhone } from '../runtime'

/** The screen stays on while the app is in front. */
export async function keepAwake(): Promise<void> {
  if (onPhone)
    await plugin(
      () => import('@capacitor-community/keep-awake'),
      ({ KeepAwake }) => KeepAwake.keepAwake(),
    )
}
