import { PlatformError } from '../error'
import { plugin } from '../plugin'
import { onPhone } from '../runtime'
import { askInPanel } from '../simulated/simulated-panel'

export interface Shared {
  title?: string
  text?: string
  /** A link, or the address of a file that `files.write` gave. */
  url?: string
  /** What the sheet itself is called, where the system shows that. */
  dialogTitle?: string
}

/** Opens the system's share sheet. The error is `aborted` when the user leaves it. */
export const share = onPhone ? phoneShare : simulatedShare

async function phoneShare(shared: Shared) {
  await plugin(
    () => import('@capacitor/share'),
    ({ Share }) => Share.share(shared),
  )
}

async function simulatedShare(shared: Shared) {
  const text = [shared.text, shared.url].filter(Boolean).join('\n')
  const { answer } = askInPanel(shared.title ?? 'Share', text, { share: 'Share', cancel: 'Cancel' })
  if ((await answer) !== 'share') throw new PlatformError('aborted', 'Share canceled')
  // A file is what a browser can hand over.
  if (shared.url?.startsWith('blob:')) window.open(shared.url, '_blank')
}
