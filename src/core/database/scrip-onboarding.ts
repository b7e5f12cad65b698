import { clsConstants } from '@/core/constants'
import { LocalStorageService } from '@/core/storage'

/** After a failed load: forgets the installed build, so that the next check of the scrip master loads it again. */
export async function restartScripOnboard(state: string) {
  if (state === clsConstants.SCRIP_ONBOARD_FAILED) {
    await LocalStorageService.remove(clsConstants.SCRIP_ONBOARD_DATE)
  }
}
