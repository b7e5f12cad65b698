// What this phone has stored about the users who have logged in on it.

export { savedUser, saveUser } from '../../session/saved/saved-users'
export type { SavedUserRecord } from '../../session/records'
