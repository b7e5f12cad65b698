import { IonIcon } from '@ionic/vue'
import { alertCircleOutline } from 'ionicons/icons'
import { h } from 'vue'
import { safely } from '@/core/screen/guard'
import { d, g } from '@/core/state'
import { dialog, yields, type DialogButton, type Question } from '@/ui/overlays'
import { askToGoOn } from './question'
import { RichText } from './rich-text'

type Done = (() => unknown) | undefined

interface Ask<T> extends Omit<Question<T>, 'message'> {
  message: string
  /** The result of a tap outside the dialog; without it such a tap gives no result. */
  outside?: T
  withIcon?: boolean
  style?: string
}

const never = () => new Promise<never>(() => {})

/** The choices that wait for an answer, and the plain alerts on show, by their words. */
const standing = new Set<string>()

/**
 * Opens the dialog; `answered` is the value of the chosen button, and never comes when the back key closed it. What
 * stands already is not opened again: a double tap must not get two answers, or two alerts to close.
 */
function ask<T>({ message, withIcon, style, outside, ...question }: Ask<T>) {
  const words = [question.title, message].join('\n')
  if (standing.has(words)) return { shown: Promise.resolve(), answered: never() }
  const [first, second] = question.buttons
  if (second || first?.value === undefined) standing.add(words)
  const opened = dialog({
    ...question,
    message: () =>
      h('div', { class: { 'z-with-icon': withIcon } }, [
        withIcon && h(IonIcon, { icon: alertCircleOutline, 'aria-hidden': 'true' }),
        h(RichText, { text: String(message ?? ''), class: ['z-message', style] }),
      ]),
  })
  const closed = Promise.all([opened.result, opened.closedBy]).finally(() => standing.delete(words))
  const answered = closed.then(([answer, closedBy]) => {
    if (answer) return answer.value
    return closedBy === 'backdrop' && outside !== undefined ? outside : never()
  })
  return { shown: opened.shown, answered }
}

/** Runs what the chosen button stands for. Settles when the dialog is shown. */
async function askToRun(question: Ask<Done>) {
  const { shown, answered } = ask(question)
  void answered.then((run) => run && safely('alert-service', 'button', undefined, run))
  await shown
}

const guarded = (method: string, show: () => Promise<void>) =>
  safely('alert-service', method, undefined, show)

/** An empty title stands for the app's name; no title leaves the line out. */
const appTitle = (title?: string) => (title === '' ? g.ApplicationName : title)
const deviceTitle = (title?: string) => (title === '' ? d.AppName : title)

const ok = { text: 'OK', value: undefined }

export const showAlert = (message: string, title?: string) =>
  guarded('showAlert', () => askToRun({ title: appTitle(title), message, buttons: [ok] }))

export const showAlertWithFormattedMessage = (message: string, title?: string) =>
  guarded('showAlertWithFormattedMessage', () =>
    askToRun({ title: appTitle(title), message, style: 'broker-messages-text', buttons: [ok] }),
  )

const confirmButton = { text: 'Confirm', value: true }
const cancelButton = { text: 'Cancel', value: false, look: 'quiet' as const }

const askWithIcon = (message: string, title: string | undefined, buttons: DialogButton<boolean>[]) =>
  ask({
    title: deviceTitle(title),
    message,
    withIcon: true,
    style: 'alert-message-inner',
    outside: false,
    buttons,
  }).answered

export const showAlertWithCallback = (message: string, title?: string) =>
  askWithIcon(message, title, [confirmButton, cancelButton])

export const showAlertWithCallbackCancelFirst = (message: string, title?: string) =>
  askWithIcon(message, title, [cancelButton, confirmButton])

/** Resolves however the dialog is closed, also by the back key: there is nothing to choose. */
export const showAlertCallbackWithSingleButton = (message: string, title?: string) =>
  askToGoOn(appTitle(title), message, ['OK']).then(() => true)

/** A button without a text is left out. A tap beside the dialog stands for the second one. */
export const showAlertConfirmWithButtons = (
  title: string | undefined,
  message: string,
  [first, second]: string[],
  onFirst?: Done,
  onSecond?: Done,
  showTitle = true,
) =>
  guarded('showAlertConfirmWithButtons', () =>
    askToRun({
      title: showTitle ? appTitle(title) : undefined,
      message,
      outside: onSecond,
      buttons: [
        { text: first ?? '', value: onFirst },
        { text: second ?? '', value: onSecond, look: first ? ('quiet' as const) : undefined },
      ].filter((button) => button.text),
    }),
  )

export const showAlertConfirmWithSingleButton = (
  title: string | undefined,
  message: string,
  text: string,
  onButton?: Done,
) =>
  guarded('showAlertConfirmWithSingleButton', () =>
    askToRun({ title: appTitle(title), message, mustAnswer: true, buttons: [{ text, value: onButton }] }),
  )

const sides: Record<string, DialogButton<Done>['look']> = { BUY: 'is-buy', SELL: 'is-sell' }

/** A recommendation: the last button wears the side of the order that it leads to. A ticket that opens closes it. */
export const showRecoAlert = (
  title: string | undefined,
  message: string,
  action: string,
  texts: string[],
  onFirst?: Done,
  onSecond?: Done,
) =>
  guarded('showRecoAlert', async () => {
    const look = sides[action.trim().toUpperCase()]
    const [first, second] = texts
    if (first === undefined || texts.length > 2) return
    await askToRun({
      title: appTitle(title),
      message,
      cssClass: yields,
      buttons:
        second === undefined
          ? [{ text: first, value: onFirst, look }]
          : [
              { text: first, value: onFirst, look: 'quiet' },
              { text: second, value: onSecond, look },
            ],
    })
  })

/** For what needs an account: two ways on, and one to stay. */
export const showAlertForGuestUser = (
  title: string | undefined,
  message: string,
  [first = '', second = '', skip = '']: string[],
  onChoice: (text: string) => unknown,
  onSkip?: Done,
) =>
  guarded('showAlertForGuestUser', () =>
    askToRun({
      title: appTitle(title),
      message,
      outside: onSkip,
      buttons: [
        { text: first, value: () => onChoice(first) },
        { text: second, value: () => onChoice(second), look: 'quiet' },
        { text: skip, value: onSkip, look: 'quiet' },
      ],
    }),
  )

export const showExitSDKAlertWithCallback = (message: string, [yes = 'Confirm', no = 'Cancel']: string[]) =>
  ask({
    message,
    cssClass: 'sdk-close-popup',
    style: 'alert-message-inner',
    outside: false,
    buttons: [
      { text: yes, value: true },
      { text: no, value: false, look: 'quiet' },
    ],
  }).answered

/** A developer's switch of tenant and API key. */
export const showPromtBox = (
  onDone: (entered: { comId: string; apiKey: string }) => unknown,
  onCancel?: () => unknown,
) =>
  guarded('showPromtBox', async () => {
    const opened = dialog({
      message: 'Set com Id and API key if you want to change, else cancel it.',
      fields: [
        { name: 'comId', placeholder: 'Eg. com.example.broker' },
        { name: 'apiKey', placeholder: 'Eg. eyJhbGciOiJIUzI1NiJ9' },
      ],
      buttons: [
        { text: 'Done', value: true },
        { text: 'Cancel', value: false, look: 'quiet' },
      ],
    })
    void opened.result.then((answer) => {
      if (!answer) return
      const { comId = '', apiKey = '' } = answer.fields
      const run = () => (answer.value ? onDone({ comId, apiKey }) : onCancel?.())
      return safely('alert-service', 'button', undefined, run)
    })
    await opened.shown
  })
