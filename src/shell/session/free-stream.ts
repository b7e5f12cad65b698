import { clsUser } from '@/core/records/user'
import { settings } from '@/core/settings'
import { g } from '@/core/state'

/** Gives a user without a session the free price feed, if the broker offers one. */
export function applyFreeFeed(user: clsUser) {
  g.FreeStream = settings.streamsWithoutSession
  g.DefaultSITemplate = settings.guestTemplate
  user.SITemplateId = settings.guestTemplate || user.SITemplateId
  user.broadcastSocketUrl = settings.guestFeedUrl
}

/** Returns the user record for when nobody is logged in. */
export function anonymousUser() {
  const user = new clsUser()
  user.userId = g.FreeStreamWFHId
  applyFreeFeed(user)
  return user
}

/** Preloads the session's code while the user is still typing, and opens the free price feed if there is one. */
export async function getReadyForSession() {
  const { openPrices } = await import('./live-channels')
  await import('./session-set-up')
  if (!g.User.sessionId && g.FreeStream) openPrices()
}
