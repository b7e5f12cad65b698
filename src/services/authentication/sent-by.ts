import { settings } from '@/core/settings'
import { d } from '@/core/state'

// What identifies the app to the gateway, whatever the screen's own record holds.

export const apiKey = () => ({ api_key: settings.loginApiKey })
export const source = () => ({ source: settings.productSource })
export const device = () => ({ deviceinfo: d.GetPluginDetails() })
export const product = { product_mode: 21 }
