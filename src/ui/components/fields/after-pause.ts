import { shallowRef, watch, type Ref } from 'vue'

/** Follows a text once typing has paused for so many milliseconds; an emptied text at once. */
export function afterPause(text: Readonly<Ref<string>>, delay: () => number | undefined) {
  const settled = shallowRef(text.value)
  watch(text, (now, _, onCleanup) => {
    if (!delay() || !now) return void (settled.value = now)
    const timer = setTimeout(() => (settled.value = now), delay())
    onCleanup(() => clearTimeout(timer))
  })
  return settled
}
