import { plugin } from '../plugin'
import { onPhone } from '../runtime'
import { onSignal } from '../simulated/simulated-device'
import { askInPanel } from '../simulated/simulated-panel'

export interface Speech {
  available(): Promise<boolean>
  /** The user lets the app use the microphone. */
  allowed(): Promise<boolean>
  /** Lets the system ask the user; true when the microphone may be used then. */
  ask(): Promise<boolean>
  /** Listens once; returns what was understood, the likeliest first, or nothing. */
  listen(options: { prompt: string; language: string }): Promise<string[]>
  /** Ends listening; what was heard until then is answered. */
  stop(): Promise<void>
}

const load = () => import('@capgo/capacitor-speech-recognition')

const phoneSpeech: Speech = {
  available: () =>
    plugin(load, async ({ SpeechRecognition }) => (await SpeechRecognition.available()).available),
  allowed: () =>
    plugin(
      load,
      async ({ SpeechRecognition }) =>
        (await SpeechRecognition.checkPermissions()).speechRecognition === 'granted',
    ),
  ask: () =>
    plugin(
      load,
      async ({ SpeechRecognition }) =>
        (await SpeechRecognition.requestPermissions()).speechRecognition === 'granted',
    ),
  listen: (options) =>
    plugin(load, async ({ SpeechRecognition }) => {
      // Words are collected while they are spoken: an iPhone that is told to stop keeps back everything else.
      let heard: string[] = []
      let end = () => {}
      const ended = new Promise<void>((resolve) => (end = resolve))
      const listeners = await Promise.all([
        SpeechRecognition.addListener('partialResults', ({ matches }) => (heard = matches ?? heard)),
        SpeechRecognition.addListener('listeningState', ({ status }) => status === 'stopped' && end()),
      ])
      try {
        await SpeechRecognition.start({ ...options, popup: false, partialResults: true })
        await ended
        return heard
      } finally {
        listeners.forEach((listener) => void listener.remove())
      }
    }),
  stop: () => plugin(load, ({ SpeechRecognition }) => SpeechRecognition.stop()),
}

let stopListening = () => {}

/** The simulated device understands `phone.say('…')` and what is written into its dialog. */
const simulatedSpeech: Speech = {
  available: async () => true,
  allowed: async () => true,
  ask: async () => true,
  listen: ({ prompt }) =>
    new Promise((resolve) => {
      const field = document.createElement('input')
      field.setAttribute('aria-label', 'Words')
      const panel = askInPanel(prompt, 'Write what the phone should hear.', { say: 'Say it' }, field)
      const settle = (words: string) => {
        endSimulated()
        panel.close()
        resolve(words ? [words] : [])
      }
      const endSimulated = onSignal('words', settle)
      stopListening = () => settle(field.value)
      void panel.answer.then((answer) => settle(answer === 'say' ? field.value : ''))
    }),
  stop: async () => stopListening(),
}

export const speech: Speech = onPhone ? phoneSpeech : simulatedSpeech
