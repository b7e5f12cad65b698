import Dialog from './dialog.vue'
import { modal } from './modal'
import type { Opened } from './opened'
import type { Question } from './question'

export type { DialogButton, DialogField, Question } from './question'

/**
 * Opens a dialog. Its result is the tapped button's value with the texts of the fields, once the dialog is out of
 * sight. A dialog outlives its screen unless it says otherwise: it may tell why the screen has gone.
 */
export function dialog<T>(question: Question<T>) {
  const { cssClass = '', mustAnswer, outlivesScreen = true } = question
  const options = { cssClass: `z-ask ${cssClass}`, mustAnswer, outlivesScreen }
  return modal(Dialog, { question }, options) as Opened<{ value: T; fields: Record<string, string> }>
}

/** The value of the tapped button, or nothing when the dialog was closed without an answer. */
export const choose = async <T>(question: Question<T>): Promise<T | undefined> =>
  (await dialog(question).result)?.value

export const tell = (message: string, title?: string, text = 'OK') =>
  choose({ title, message, buttons: [{ text, value: undefined }] })

export const confirm = async (
  message: string,
  { title, yes = 'Confirm', no = 'Cancel', danger = false }: ConfirmOptions = {},
) =>
  (await choose({
    title,
    message,
    buttons: [
      { text: no, value: false, look: 'quiet' },
      { text: yes, value: true, look: danger ? 'is-danger' : undefined },
    ],
  })) === true

interface ConfirmOptions {
  title?: string
  yes?: string
  no?: string
  /** Marks the confirm button as destructive. */
  danger?: boolean
}
