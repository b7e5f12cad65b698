import { plugin } from './plugin'
import { onPhone, phoneKind, type PhoneKind } from './runtime'

interface DeviceInfo {
  /** The name that its owner gave the phone, when the system tells it. */
  name: string
  model: string
  manufacturer: string
  platform: PhoneKind
  osVersion: string
  webViewVersion: string
}

export interface Device {
  /** Known at once, like `phoneKind` of `./runtime`. */
  readonly size: 'mobile' | 'tablet'
  info(): Promise<DeviceInfo>
  /** The same for this app on this phone as long as the app stays installed. */
  id(): Promise<string>
  battery(): Promise<Battery>
  language(): Promise<Language>
}

interface Battery {
  /** From 0 to 1. */
  batteryLevel?: number
  isCharging?: boolean
}

interface Language {
  /** "en" */
  code: string
  /** "en-IN" */
  tag: string
}

const load = () => import('@capacitor/device')

const phoneDevice: Device = {
  size: onPhone && isTablet() ? 'tablet' : 'mobile',
  info: () =>
    plugin(load, async ({ Device }) => {
      const { name = '', model, manufacturer, osVersion, webViewVersion } = await Device.getInfo()
      return { name, model, manufacturer, platform: phoneKind, osVersion, webViewVersion }
    }),
  id: () => plugin(load, async ({ Device }) => (await Device.getId()).identifier),
  battery: () => plugin(load, ({ Device }) => Device.getBatteryInfo()),
  language: () =>
    plugin(load, async ({ Device }) => {
      const [code, tag] = await Promise.all([Device.getLanguageCode(), Device.getLanguageTag()])
      return { code: code.value, tag: tag.value }
    }),
}

/** Android tablets leave "Mobile" out of the name of their web view; an iPad may call itself a Macintosh. */
function isTablet() {
  const agent = navigator.userAgent
  return phoneKind === 'ios' ? /iPad|Macintosh/.test(agent) : !/Mobile/.test(agent)
}

const simulatedDevice: Device = {
  size: 'mobile',
  info: async () => ({
    name: 'Practice phone',
    model: phoneKind === 'ios' ? 'iPhone (browser)' : 'Android (browser)',
    manufacturer: phoneKind === 'ios' ? 'Apple' : 'Google',
    platform: phoneKind,
    osVersion: phoneKind === 'ios' ? '18.0' : '15',
    webViewVersion: /Chrom\w*\/([\d.]+)/.exec(navigator.userAgent)?.[1] ?? '',
  }),
  async id() {
    const kept = localStorage.getItem('phone-id')
    if (kept) return kept
    const id = Array.from(crypto.getRandomValues(new Uint8Array(8)), (byte) =>
      byte.toString(16).padStart(2, '0'),
    ).join('')
    localStorage.setItem('phone-id', id)
    return id
  },
  battery: async () => ({ batteryLevel: 0.8, isCharging: false }),
  language: async () => ({ code: navigator.language.split('-')[0] ?? '', tag: navigator.language }),
}

export const device: Device = onPhone ? phoneDevice : simulatedDevice
