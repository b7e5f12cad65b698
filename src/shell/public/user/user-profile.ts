import { g } from '@/core/state'

/**
 * Loads the user's profile into `g.User`: PAN, contact data, banks and depository accounts. The login has already tried
 * to. Resolves also when it fails, and leaves the record unchanged then.
 */
export const getUserProfileData = async () => (await import('../../session/loads')).getUserProfileData()

/** True once the profile has been loaded, in this session. */
export const isProfileKnown = ({ PAN, email, bankdetails } = g.User) =>
  Boolean(PAN || email || bankdetails.length)
