import { guarded, plugin } from './plugin'
import { onPhone } from './runtime'

export const copyText = (text: string): Promise<void> =>
  onPhone
    ? plugin(
        () => import('@capacitor/clipboard'),
        ({ Clipboard }) => Clipboard.write({ string: text }),
      )
    : guarded(() => navigator.clipboard.writeText(text))
