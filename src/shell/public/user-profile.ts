/**
 * Loads the user's profile into `g.User`: PAN, contact data, banks and depository accounts. The login has already tried
 * to. Resolves also when it fails, and leaves the record unchanged then.
 */
export const getUserProfileData = async () => (await import('../session/loads')).getUserProfileData()
