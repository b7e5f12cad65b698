import { inject, onBeforeUnmount, onMounted } from 'vue'
import { entryKey } from '@/ui/stack'

/** Puts the cursor into a field once its screen is in view. The keyboard would disturb the move to it. */
export function focusOnEntry(wanted: boolean | 'always' | undefined, begin: () => void) {
  const entry = inject(entryKey, undefined)
  if (!wanted) return
  let leave = () => {}
  const visitor = {
    willEnter() {},
    didEnter() {
      if (wanted !== 'always') leave()
      begin()
    },
    willLeave() {},
    back: () => false,
  }
  onMounted(() => {
    if (!entry) return begin()
    leave = entry.join(visitor)
    entry.catchUp(visitor)
  })
  onBeforeUnmount(() => leave())
}
