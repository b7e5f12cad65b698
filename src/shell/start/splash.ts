import { app } from '@/platform/app'

/** Hides the native splash screen. */
export const hideSplash = () => void app.hideSplash().catch(() => undefined)
