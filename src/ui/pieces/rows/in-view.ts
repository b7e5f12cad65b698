import { onBeforeUnmount, onMounted, ref, type Ref } from 'vue'

const seen = new WeakMap<Element, Ref<boolean>>()

/** One observer for all rows, made with the first. */
let observer: IntersectionObserver | undefined
const watcher = () =>
  (observer ??= new IntersectionObserver((entries) => {
    for (const { target, isIntersecting } of entries) {
      const isInView = seen.get(target)
      if (isInView) isInView.value = isIntersecting
    }
  }))

/** Whether an element can be seen. Lists draw some rows beyond both edges, where no price has to move. */
export function useInView(element: Readonly<Ref<Element | null>>) {
  const isInView = ref(true)
  let observed: Element | null = null
  onMounted(() => {
    observed = element.value
    if (!observed) return
    seen.set(observed, isInView)
    watcher().observe(observed)
  })
  onBeforeUnmount(() => observed && watcher().unobserve(observed))
  return isInView
}
