import { logError } from '@/core/log'

/**
 * How the parts end that live as long as a session does. They are loaded with the first session and say so themselves,
 * so that ending one needs none of them.
 */
const ends: (() => unknown)[] = []
export const whenSessionEnds = (end: () => unknown) => void ends.push(end)

/** One that fails must not keep the others going. */
export function endLiveData() {
  for (const end of ends) {
    try {
      end()
    } catch (error) {
      logError('AuthenticationService', 'endLiveData', error)
    }
  }
}
