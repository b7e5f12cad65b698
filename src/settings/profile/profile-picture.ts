/*
 * Holds the address of the user's picture and carries each change into the preferences. A picture
 * goes from `saveImage` to `uploadImage`, and the address it gets there goes to `record`; a
 * removal calls `record` with an empty address. After a change `profilePic` follows only once the
 * preferences are saved. The user may change during the waits, so the user id is noted before them
 * and compared afterwards.
 */
import { cameraOutline, imagesOutline, trashOutline } from 'ionicons/icons'
import { toastservice } from '@/core/dialogs'
import { askToGoOn } from '@/core/dialogs/question'
import { logError } from '@/core/log'
import { Model } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { AppsyncDbService } from '@/core/sync'
import { statusBar } from '@/platform/display/status-bar'
import { camera, type Camera } from '@/platform/senses/camera'
import { nonTransactionService } from '@/services/reference-data'
import { keepPicture, pictureOf } from '@/shell/public/user/profile-picture'
import type { MenuEntry } from '@/ui/components'

/** The user's picture: taken or chosen, uploaded, and recorded in the preferences so that other phones show it too. */
export class ProfilePicture extends Model {
  profilePic = ''
  showsActions = false
  isSending = false

  async load() {
    const { userId, userPreference } = g.User
    const synced = userPreference?.sProfilePicPath
    // An empty path counts as an answer: it means that the picture was removed. With `||` in place
    // of `??` the kept picture would be looked up and could come back.
    const picture = synced ?? (await pictureOf(userId))
    if (g.User.userId === userId) this.profilePic = picture
  }

  get actions(): MenuEntry[] {
    return [
      { text: 'Gallery', icon: imagesOutline, run: () => this.saveImage(() => camera.chooseFromGallery()) },
      { text: 'Camera', icon: cameraOutline, run: () => this.saveImage(() => camera.takePhoto()) },
      { text: 'Remove Profile', icon: trashOutline, run: () => this.removeProfilePic() },
    ]
  }

  changeProfilePic() {
    if (!this.isSending) this.showsActions = true
  }

  private async saveImage(take: Camera['takePhoto']) {
    this.showsActions = false
    const { userId } = g.User
    // Not awaited, and a failure is dropped, so the status bar can neither delay nor spoil the
    // taking of the picture.
    void statusBar.hide().catch(() => undefined)
    const picture = await take()
      .catch((error: unknown) => {
        logError('ProfilePage', 'saveImage', error)
        toastservice.showAtBottom('The picture could not be taken. Please check the permissions of the app.')
        return undefined
      })
      .finally(() => void statusBar.show().catch(() => undefined))
    // `isSending` is checked again because it is set only once a picture is there, so a second
    // choice may have overtaken this one.
    if (!picture || this.isSending || g.User.userId !== userId) return
    this.isSending = true
    // Reset even if the upload throws, as `changeProfilePic` would otherwise never open the
    // actions again.
    await this.uploadImage(picture).finally(() => (this.isSending = false))
  }

  private async uploadImage(picture: Blob) {
    const { userId } = g.User
    const fileName = `${Date.now()}.jpeg`
    // A broken request becomes undefined and so gets the same message as a refusal. The status may
    // come as 1 or "1".
    const reply = await nonTransactionService.uploadProfilePicture(picture, fileName).catch(() => undefined)
    if (g.User.userId !== userId) return
    if (Number(reply?.status) !== 1 || !reply?.result?.filePath)
      return toastservice.showAtBottom('Your picture could not be saved. Please try again.')
    // Each picture gets an address of its own, so that no screen shows a cached one.
    const isSaved = await this.record(`${settings.contentServer}${reply.result.filePath}?${Date.now()}`)
    if (isSaved) toastservice.showAtBottom('Profile Picture update successfully.')
  }

  private async removeProfilePic() {
    this.showsActions = false
    const question = 'Are you sure you want to remove profile pic?'
    if (await askToGoOn('Profile', question, ['Yes', 'No'])) await this.record('')
  }

  /** Resolves with false, after telling the user, when the preferences cannot be saved. Nothing has changed then. */
  private async record(sProfilePicPath: string) {
    const { userId } = g.User
    const isSaved = await AppsyncDbService.changePreferences({ sProfilePicPath })
    if (g.User.userId !== userId) return false
    if (!isSaved) {
      toastservice.showAtBottom('Your picture could not be saved. Please try again.')
      return false
    }
    this.profilePic = sProfilePicPath
    await keepPicture(userId, sProfilePicPath)
    // Sent only after the new address has been kept, so that a listener reading it again does not
    // get the old one.
    g.pubsub.publish('MENU_PROFILE')
    return true
  }
}
