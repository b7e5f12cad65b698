import { LocalStorageService } from '@/core/storage'

/** Older versions of the app kept one picture for the whole phone. */
const ofPhone = 'PROFILE_PICTURE'

export const keepPicture = (userId: string, picture: string) =>
  LocalStorageService.setItem(`${ofPhone}_${userId}`, picture)

/** Returns the address of the user's stored profile picture, or "", also when the user has removed it. */
export async function pictureOf(userId: string) {
  const own = await LocalStorageService.getItem<string>(`${ofPhone}_${userId}`)
  if (own) await LocalStorageService.remove(ofPhone)
  return own ?? (await LocalStorageService.getItem<string>(ofPhone)) ?? ''
}
