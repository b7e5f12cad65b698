import { defineComponent, h, shallowRef, watchEffect } from 'vue'
import { openBrowser } from '@/core/browser/browser-service'
import { reportOnce } from '@/core/screen/guard'

/** The sanitiser is loaded with the first text that has markup. */
const sanitizer = shallowRef<(html: string) => Node>()

const hasMarkup = (text: string) => /<[a-z/!?]|&#?\w+;/i.test(text)

function wordsOf(html: string) {
  // What is parsed into a template neither runs nor loads anything.
  const template = document.createElement('template')
  template.innerHTML = html.replace(/<br\s*\/?>/gi, '\n')
  template.content.querySelectorAll('script, style').forEach((element) => element.remove())
  return template.content.textContent
}

function show(element: HTMLElement, text: string) {
  element.textContent = ''
  if (!hasMarkup(text)) element.textContent = text
  else if (sanitizer.value) element.append(sanitizer.value(text))
  else {
    // A message must be readable even if the sanitiser never arrives; as text it can do no harm.
    element.textContent = wordsOf(text)
    import('./sanitize').then(
      ({ sanitize }) => (sanitizer.value = sanitize),
      (error: unknown) => reportOnce({ cls: 'RichText', method: 'load', error }),
    )
  }
}

function openLink(event: MouseEvent) {
  const link = (event.target as Element).closest('a')
  if (!link || !(event.currentTarget as Element).contains(link)) return
  event.preventDefault()
  // The text may be part of a card that has a tap action of its own.
  event.stopPropagation()
  void openBrowser('', link.href)
}

/** Shows a text from outside that may contain simple HTML (see `sanitize`). Links open in the phone's browser. */
export const RichText = defineComponent(
  (props: { text: string }) => {
    const element = shallowRef<HTMLElement>()
    watchEffect(() => element.value && show(element.value, props.text ?? ''), { flush: 'sync' })
    return () => h('div', { ref: element, class: 'z-rich-text', onClick: openLink })
  },
  { name: 'RichText', props: { text: { type: String, required: true } } },
)
