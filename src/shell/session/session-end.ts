import { ParamService } from '@/core/browser'
import { safely } from '@/core/screen'
import { closeOverlays } from '@/ui/overlays'

/**
 * How the parts end that live as long as a session does. They are loaded with the first session and say so themselves,
 * so that ending one needs none of them.
 */
const ends: (() => unknown)[] = []
export const whenSessionEnds = (end: () => unknown) => void ends.push(end)

/**
 * What a logout and an expiry have in common: the sockets close, and nothing of who leaves
 * stays in view or on its way to a screen. One step that fails does not hold up the others.
 */
export function letGoOfSession() {
  for (const end of [...ends, closeOverlays, emptyParams])
    safely('AuthenticationService', 'letGoOfSession', undefined, end)
}

function emptyParams() {
  for (const slot of Object.keys(ParamService)) delete ParamService[slot as keyof typeof ParamService]
}
