import { getCurrentInstance, inject, onBeforeUnmount, onMounted } from 'vue'
import { entryKey } from '@/ui/stack'

/** Focuses a field once its screen is in view; any earlier, the keyboard would disturb the transition. */
export function focusOnEntry(wanted: boolean | 'always' | undefined, begin: () => void) {
  const entry = inject(entryKey, undefined)
  if (!wanted) return
  let leave = () => {}
  const start = () => {
    // The user may have started typing into another field during the transition.
    const active = document.activeElement
    if (!(active?.matches('input, textarea') && entry?.element?.contains(active))) begin()
  }
  const visitor = {
    willEnter() {},
    didEnter() {
      if (wanted !== 'always') leave()
      start()
      // A page's content that was put in place only now can take the focus from the next frame on.
      requestAnimationFrame(start)
    },
    willLeave() {},
    back: () => false,
  }
  const field = getCurrentInstance()
  onMounted(() => {
    if (!entry) {
      // A modal is hidden while its content is mounted, and a hidden field can't take the focus.
      const modal = (field?.vnode.el as Element | null)?.closest?.('ion-modal')
      modal?.addEventListener('ionModalDidPresent', begin, { once: true })
      return begin()
    }
    leave = entry.join(visitor)
    entry.catchUp(visitor)
  })
  onBeforeUnmount(() => leave())
}
