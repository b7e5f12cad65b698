import { splashGone } from '../app'
import { guarded, plugin } from '../plugin'
import { onPhone } from '../runtime'
import { simulated } from '../simulated/simulated-device'

export interface Position {
  latitude: number
  longitude: number
}

/** How long a position may take, and how old it may be. */
const limits = { timeout: 10_000, maximumAge: 600_000 }

const phonePosition = () =>
  plugin(
    () => import('@capacitor/geolocation'),
    async ({ Geolocation }) => {
      // Rejects while the phone's location is switched off. The next call would have the user asked to switch it on.
      const { coarseLocation } = await Geolocation.checkPermissions()
      // The system's question would cover the opening picture.
      if (coarseLocation.startsWith('prompt')) await splashGone
      return plain(await Geolocation.getCurrentPosition(limits))
    },
  )

const simulatedPosition = () =>
  guarded(
    () =>
      simulated.position ??
      new Promise<Position>((resolve, reject) =>
        navigator.geolocation.getCurrentPosition((found) => resolve(plain(found)), reject, limits),
      ),
  )

/** Returns the device's position. The system may ask the user first; a refusal is the error `refused`. */
export const currentPosition: () => Promise<Position> = onPhone ? phonePosition : simulatedPosition

const plain = ({ coords }: { coords: Position }): Position => ({
  latitude: coords.latitude,
  longitude: coords.longitude,
})
