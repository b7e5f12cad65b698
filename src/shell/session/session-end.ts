import { ParamService } from '@/core/browser'
import { AnalyticsService, CrashReportService } from '@/core/log'
import { safely } from '@/core/screen'
import { resetClientCaches } from '@/core/sync'
import { closeOverlays } from '@/ui/overlays'

/**
 * Clean-up functions of lazily loaded session code. Each module registers its own, so ending a session loads none of
 * them.
 */
const ends: (() => unknown)[] = []
export const whenSessionEnds = (end: () => unknown) => void ends.push(end)

/**
 * The clean-up shared by logout and expiry: drops what was loaded for the client, who may log in again days later,
 * closes sockets and overlays, clears pending hand-overs, and removes the user from analytics and crash reports. A
 * failing step does not stop the others.
 */
export function cleanUpSession() {
  const reports = [AnalyticsService.clearAnalytics, CrashReportService.clearCrashUser]
  for (const end of [resetClientCaches, ...ends, closeOverlays, emptyParams, ...reports])
    safely('AuthenticationService', 'cleanUpSession', undefined, end)
}

function emptyParams() {
  for (const slot of Object.keys(ParamService)) delete ParamService[slot as keyof typeof ParamService]
}
