import { onBeforeUnmount, onMounted, watch, type Ref } from 'vue'

/** Keeps the chosen button of a strip in the middle, as far as the strip scrolls, also when others come or go. */
export function keepInView(
  strip: Readonly<Ref<HTMLElement | null>>,
  chosen: Readonly<Ref<unknown>>,
  count: () => number,
) {
  function show(behavior: ScrollBehavior) {
    const element = strip.value
    const button = element?.querySelector('[aria-selected=true], [aria-pressed=true]')
    if (!element || !button || element.scrollWidth <= element.clientWidth) return
    const [place, room] = [button.getBoundingClientRect(), element.getBoundingClientRect()]
    // Not scrollIntoView, which would also scroll the page vertically.
    const left = element.scrollLeft + place.left - room.left - (room.width - place.width) / 2
    element.scrollTo({ left, behavior })
  }
  watch([chosen, count], () => show('smooth'), { flush: 'post' })
  // A strip has no width before its page is drawn.
  const resized = new ResizeObserver(() => show('instant'))
  onMounted(() => resized.observe(strip.value!))
  onBeforeUnmount(() => resized.disconnect())
}
