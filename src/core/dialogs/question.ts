import { h } from 'vue'
import { dialog } from '@/ui/overlays'
import { RichText } from './rich-text'

/**
 * Asks a question that a sequence of steps waits for. Returns true for the first button, false for the second
 * and undefined when the dialog is dismissed, so the sequence always goes on or ends.
 */
export async function askToGoOn(title: string | undefined, message: string, [yes, no]: [string, string?]) {
  const answer = await dialog({
    title,
    message: () => h(RichText, { text: message, class: 'z-message' }),
    buttons: [
      { text: yes, value: true },
      ...(no ? [{ text: no, value: false, look: 'quiet' as const }] : []),
    ],
  }).result
  return answer?.value
}
