import { ParamService } from '@/core/browser'
import { clsConstants } from '@/core/constants'
import { safely } from '@/core/screen'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { closeOverlays } from '@/ui/overlays'

/**
 * How the parts end that live as long as a session does. They are loaded with the first session and say so themselves,
 * so that ending one needs none of them.
 */
const ends: (() => unknown)[] = []
export const whenSessionEnds = (end: () => unknown) => void ends.push(end)

/**
 * What a logout and an expiry have in common, while the user record is still that of who leaves: the sockets close,
 * and nothing of his stays in view or on its way to a screen. One step that fails does not hold up the others.
 */
export function letGoOfSession() {
  for (const end of [...ends, closeOverlays, emptyParams, dropGuest])
    safely('AuthenticationService', 'letGoOfSession', undefined, end)
}

function emptyParams() {
  for (const slot of Object.keys(ParamService)) delete ParamService[slot as keyof typeof ParamService]
}

/** Else he would come back at the next start, with a token that is good for nothing. */
async function dropGuest() {
  if (g.User.isGuestUser) await LocalStorageService.remove(clsConstants.LOCAL_STORAGE_USER_DETAILS)
}
