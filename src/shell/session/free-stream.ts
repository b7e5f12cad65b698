import { clsUser } from '@/core/records/user'
import { settings } from '@/core/settings'
import { g } from '@/core/state'

/** Whoever has no session may see prices too, where the broker streams them to everybody. */
export function giveFreePrices(user: clsUser) {
  g.FreeStream = settings.streamsWithoutSession
  g.DefaultSITemplate = settings.guestTemplate
  user.SITemplateId = settings.guestTemplate || user.SITemplateId
  user.brodcastSocketUrl = settings.guestFeedUrl
}

/** The record of a person of whom nothing is known. */
export function anonymousUser() {
  const user = new clsUser()
  user.userId = g.FreeStreamWFHId
  giveFreePrices(user)
  return user
}

/** Loads what a session needs while the client still types, and opens the free stream where there is one. */
export async function getReadyForSession() {
  const { openPrices } = await import('./live-channels')
  await import('./session-set-up')
  if (!g.User.sessionId && g.FreeStream) openPrices()
}
