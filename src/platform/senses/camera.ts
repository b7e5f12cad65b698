import { PlatformError } from '../error'
import { guarded, plugin } from '../plugin'
import { onPhone } from '../runtime'
import { simulated } from '../simulated/simulated-device'

/** Both resolve with undefined when the user leaves without a picture. */
export interface Camera {
  takePhoto(): Promise<Blob | undefined>
  chooseFromGallery(): Promise<Blob | undefined>
}

const load = () => import('@capacitor/camera')
const quality = 90

/** The plugin leaves the picture in a file that the web view can read. */
async function pictureAt(webPath = '') {
  if (!webPath) throw new PlatformError('unreadable', 'The picture has no address')
  return (await fetch(webPath)).blob()
}

const unlessLeft = (picture: Promise<Blob | undefined>) =>
  picture.catch((error: PlatformError) => {
    if (error.kind === 'aborted') return undefined
    throw error
  })

const phoneCamera: Camera = {
  takePhoto: () =>
    unlessLeft(plugin(load, async ({ Camera }) => pictureAt((await Camera.takePhoto({ quality })).webPath))),
  chooseFromGallery: () =>
    unlessLeft(
      plugin(load, async ({ Camera, CameraResultType, CameraSource }) => {
        // The newer `chooseFromGallery` gives the file as it is, often a HEIC, which few phones can show.
        const how = { source: CameraSource.Photos, resultType: CameraResultType.Uri, quality }
        return pictureAt((await Camera.getPhoto(how)).webPath)
      }),
    ),
}

/** A browser's file dialog stands for both. */
const chooseFile = () =>
  new Promise<Blob | undefined>((resolve) => {
    const input = document.createElement('input')
    Object.assign(input, { type: 'file', accept: 'image/*' })
    input.onchange = () => resolve(input.files?.[0])
    input.oncancel = () => resolve(undefined)
    input.click()
  })

const simulatedCamera: Camera = {
  takePhoto: () =>
    guarded(() => {
      if (!simulated.allowsCamera) throw new PlatformError('refused', 'The user does not allow the camera')
      return chooseFile()
    }),
  chooseFromGallery: () => guarded(chooseFile),
}

export const camera: Camera = onPhone ? phoneCamera : simulatedCamera
