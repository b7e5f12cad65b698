import { safely } from '@/core/screen/guard'
import { settings } from '@/core/settings'
import { busy, type Opened } from '@/ui/overlays'

let open: Opened<void> | undefined
/** Shows that have not been hidden yet: the overlay goes with the last of them. */
let shows = 0
let longest: number | undefined

function begin(options: { cssClass?: string; spinner?: boolean } = {}) {
  shows++
  if (open) return open.shown
  longest ??= settings.busyOverlayMilliseconds
  const mine = busy({ duration: longest, ...options })
  open = mine
  // Its time was over, or it could not be made: whoever still waits has been let go.
  const gone = () => open === mine && reset()
  void mine.result.then(gone, gone)
  return mine.shown
}

function reset() {
  open = undefined
  shows = 0
}

async function end() {
  if (shows > 1) {
    shows--
    return
  }
  const mine = open
  reset()
  await mine?.close()
}

const guarded = (method: string, work: () => Promise<void>) =>
  safely('LoaderServicesProvider', method, undefined, work)

/** Covers the screen until `hideLoader`, at most for the broker's time limit. Shows and hides come in pairs. */
export const showLoader = (_text?: unknown) => guarded('showLoader', () => begin())
/** Also ends a show that is still under way. */
export const hideLoader = () => guarded('hideLoader', end)

/** While the phone listens to a voice. */
export const showLoaderforText = () =>
  guarded('showLoaderforText', () => begin({ cssClass: 'voice-loader', spinner: false }))
export const hideLoaderforText = () => guarded('hideLoaderforText', end)
