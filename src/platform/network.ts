import type { ConnectionStatus } from '@capacitor/network'
import './simulated/simulated-network'
import { olderPlugin, plugin, pluginEvent } from './plugin'
import { onPhone } from './runtime'
import { onSignal, simulated } from './simulated/simulated-device'

interface NetworkStatus {
  connected: boolean
  kind: 'wifi' | 'cellular' | 'none' | 'unknown'
}

export interface Network {
  status(): Promise<NetworkStatus>
  /** Tells of every loss and return; the answer ends that. */
  onChange(listener: (status: NetworkStatus) => void): () => void
  /** The phone's IP address in its network. */
  address(): Promise<string>
}

const load = () => import('@capacitor/network')

/** The plugin puts itself there. */
declare const networkinterface: {
  getIPAddress(found: (address: { ip: string }) => void, failed: (reason: unknown) => void): void
}

/**
 * Android calls a network connected only once it has passed a check of its own. A firewall may block that while the broker
 * can be reached, so only the lack of any network counts as a loss.
 */
const statusOf = ({ connected, connectionType }: ConnectionStatus): NetworkStatus => ({
  connected: connected || connectionType !== 'none',
  kind: connectionType,
})

const phoneNetwork: Network = {
  status: () => plugin(load, async ({ Network }) => statusOf(await Network.getStatus())),
  onChange: (listener) =>
    pluginEvent(load, ({ Network }) =>
      Network.addListener('networkStatusChange', (status) => listener(statusOf(status))),
    ),
  address: () =>
    olderPlugin(
      () =>
        new Promise<string>((resolve, reject) =>
          networkinterface.getIPAddress(({ ip }) => resolve(ip), reject),
        ),
    ),
}

const browserStatus = (): NetworkStatus => {
  // Node, where unit tests run, has a navigator too, but no such field.
  const connected = simulated.online && (typeof navigator === 'undefined' || navigator.onLine !== false)
  return { connected, kind: connected ? 'wifi' : 'none' }
}

const browserNetwork: Network = {
  status: async () => browserStatus(),
  // A page can't ask for its address; the practice broker is reached over this one.
  address: async () => '127.0.0.1',
  onChange(listener) {
    const tell = () => listener(browserStatus())
    const endSimulated = onSignal('network', tell)
    if (typeof window === 'undefined') return endSimulated
    window.addEventListener('online', tell)
    window.addEventListener('offline', tell)
    return () => {
      endSimulated()
      window.removeEventListener('online', tell)
      window.removeEventListener('offline', tell)
    }
  },
}

export const network: Network = onPhone ? phoneNetwork : browserNetwork
