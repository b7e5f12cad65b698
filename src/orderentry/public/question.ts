import { h } from 'vue'
import { RichText } from '@/core/dialogs'
import { dialog } from '@/ui/overlays'

/**
 * Asks a question that stands between the user and an order. Returns true for the first button, false for the second
 * and undefined when the dialog is dismissed, so a sequence that waits for it always goes on or ends.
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
