import { plugin } from '../plugin'
import { onPhone } from '../runtime'

/** How much the system enlarges the app's texts; 1 leaves them as they are designed. */
export async function setTextZoom(factor: number): Promise<void> {
  if (onPhone)
    await plugin(
      () => import('@capacitor/text-zoom'),
      ({ TextZoom }) => TextZoom.set({ value: factor }),
    )
}
