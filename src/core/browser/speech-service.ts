import { toastservice } from '@/core/dialogs'
import { safely } from '@/core/screen/guard'
import { phoneKind } from '@/platform/runtime'
import { speech } from '@/platform/senses/speech'

/** What people say, and how instruments write it. Each is looked for once, also within longer words. */
const spoken: [said: string, written: string][] = [
  ['JANUARY', 'JAN'],
  ['FEBRUARY', 'FEB'],
  ['MARCH', 'MAR'],
  ['APRIL', 'APR'],
  ['JUNE', 'JUN'],
  ['JULY', 'JUL'],
  ['AUGUST', 'AUG'],
  ['SEPTEMBER', 'SEP'],
  ['OCTOBER', 'OCT'],
  ['NOVEMBER', 'NOV'],
  ['DECEMBER', 'DEC'],
  ['FUTURES', 'FUT'],
  ['FUTURE', 'FUT'],
  ['OPTIONS', 'OPT'],
  ['OPTION', 'OPT'],
  ['OIL GAS', 'OILGAS'],
  ['USD INR', 'USDINR'],
]

export const voiceSearchMaching = (text: string, _caller?: string) =>
  spoken.reduce((words, [said, written]) => words.replace(said, written), text.toUpperCase().trim())

/** Listens once and gives what was said as a search text; nothing when there was nothing to hear. */
export const ShowVoiceModel = (caller: string): Promise<string | undefined> =>
  safely(caller, 'ShowVoiceModel', undefined, async () => {
    if (!(await speech.available())) {
      toastservice.showAtBottom('Speech recognition not available.')
      return undefined
    }
    if (await speech.allowed()) toastservice.showAtBottom('Try saying something')
    else if (!(await speech.ask())) {
      toastservice.showAtBottom('You need to give permission for voice.')
      return undefined
    }
    // An iPhone listens until it is told to stop, and may need 2 s more to understand the last words.
    const isIos = phoneKind === 'ios'
    const timer = isIos ? setTimeout(() => void speech.stop(), 3000) : undefined
    const [heard] = await speech
      .listen({ prompt: 'Say something', language: 'en-US' })
      .finally(() => clearTimeout(timer))
    if (isIos && !heard) toastservice.showAtBottom('Voice command not captured. Try saying something again.')
    return heard && voiceSearchMaching(heard)
  })
