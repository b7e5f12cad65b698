import { h } from 'vue'
import { dialog } from '@/ui/overlays'
import { RichText } from './rich-text'

/** The questions that wait for an answer, by their words. */
const standing = new Set<string>()

/**
 * Asks a question that a sequence of steps waits for. Returns true for the first button, false for the second
 * and undefined when the dialog is dismissed, so the sequence always goes on or ends. The second tap of a double tap
 * gets undefined at once: it must not get an answer of its own.
 */
export async function askToGoOn(title: string | undefined, message: string, [yes, no]: [string, string?]) {
  const words = [title, message].join('\n')
  if (no && standing.has(words)) return undefined
  if (no) standing.add(words)
  const { result } = dialog({
    title,
    message: () => h(RichText, { text: message, class: 'z-message' }),
    buttons: [
      { text: yes, value: true },
      ...(no ? [{ text: no, value: false, look: 'quiet' as const }] : []),
    ],
  })
  const answer = await result.finally(() => standing.delete(words))
  return answer?.value
}
