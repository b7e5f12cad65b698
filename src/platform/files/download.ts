import type { PlatformError } from '../error'
import { guarded } from '../plugin'
import { onPhone } from '../runtime'
import { files } from './files'
import { share } from './share'

type Content = string | Uint8Array<ArrayBuffer>

/**
 * Hands a file that the app has made to the user: a browser saves it, a phone offers it in the share sheet. Leaving
 * that sheet is no error.
 */
export const download = onPhone ? phoneDownload : browserDownload

async function phoneDownload(name: string, content: Content) {
  const bytes = typeof content === 'string' ? new TextEncoder().encode(content) : content
  const url = await files.write('cache', name, bytes)
  await share({ title: name, url }).catch((error: PlatformError) => {
    if (error.kind !== 'aborted') throw error
  })
}

function browserDownload(name: string, content: Content, type: string) {
  return guarded(() => {
    const link = document.createElement('a')
    link.download = name
    link.href = URL.createObjectURL(new Blob([content], { type }))
    link.click()
    // The browser reads the address only after this task.
    setTimeout(() => URL.revokeObjectURL(link.href), 60_000)
  })
}
