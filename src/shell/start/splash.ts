import { app } from '@/platform/app'

/** Takes away the picture with which the phone covers the app while it starts. */
export const hideSplash = () => void app.hideSplash().catch(() => undefined)
