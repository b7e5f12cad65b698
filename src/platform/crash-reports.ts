import type { FirebaseCrashlyticsPlugin } from '@capacitor-firebase/crashlytics'
import { nativePart, plugin } from './plugin'
import { onPhone } from './runtime'
import { simulated } from './simulated/simulated-device'

/** Reports of crashes, sent by the phone's own service. */
export interface CrashReports {
  enable(): Promise<void>
  /** Sets the user id attached to crash reports; "" clears it. */
  user(id: string): Promise<void>
}

const load = nativePart<'FirebaseCrashlytics', FirebaseCrashlyticsPlugin>('FirebaseCrashlytics')

const phoneReports: CrashReports = {
  enable: () => plugin(load, ({ FirebaseCrashlytics }) => FirebaseCrashlytics.setEnabled({ enabled: true })),
  user: (userId) => plugin(load, ({ FirebaseCrashlytics }) => FirebaseCrashlytics.setUserId({ userId })),
}

/** A browser reports no crashes. */
const simulatedReports: CrashReports = {
  enable: async () => undefined,
  user: async (id) => void (simulated.crashUser = id),
}

export const crashReports: CrashReports = onPhone ? phoneReports : simulatedReports
