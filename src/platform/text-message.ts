import { nativePart, plugin } from './plugin'
import { onPhone, phoneKind } from './runtime'
import { onSignal } from './simulated/simulated-device'

/** Our own plugin, in `plugins/text-message`. */
interface TextMessages {
  next(): Promise<{ text: string }>
}

const load = nativePart<'ZoltTextMessage', TextMessages>('ZoltTextMessage')
const nextText = onPhone
  ? () => plugin(load, async ({ ZoltTextMessage }) => (await ZoltTextMessage.next()).text)
  : simulatedText

function simulatedText() {
  return new Promise<string>((resolve) => {
    const unsubscribe = onSignal('sms', (text) => {
      unsubscribe()
      resolve(text)
    })
  })
}

/** An iPhone lets no app read messages. It offers the code above the keyboard itself. */
export const readsMessages = phoneKind === 'android'

/**
 * Waits for the next text message and returns the one-time password in it. The system asks the user first. A refusal,
 * and five minutes without a message, are errors.
 */
export async function nextCode(): Promise<string> {
  const [, code = ''] = /(?:^|\D)(\d{6})(?:\D|$)/.exec(await nextText()) ?? []
  return code
}
