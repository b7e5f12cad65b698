import { onBeforeUnmount, onMounted, ref, shallowRef, type ShallowRef } from 'vue'

/** Returns the present value of a design token, named without its prefix: `token('line')` reads `--z-line`. */
export type Tokens = (name: string) => string

export interface Drawing {
  /** Reads the tokens again and redraws. */
  restyle(): void
  destroy(): void
}

/**
 * Ties a chart to the component that is being set up. `load` imports the chart library, so that it is downloaded only
 * when a chart is shown. A canvas doesn't follow css, so the chart is restyled when the theme or the font size changes.
 */
export function useChart<Host extends HTMLElement, D extends Drawing>(
  host: Readonly<ShallowRef<Host | null>>,
  load: () => Promise<(host: Host, token: Tokens) => D>,
) {
  const drawing = shallowRef<D>()
  const failed = ref(false)
  const restyle = () => drawing.value?.restyle()
  const theme = new MutationObserver(restyle)

  onMounted(async () => {
    try {
      const create = await load()
      // The component may have been unmounted while the library was loading.
      if (!host.value) return
      const style = getComputedStyle(host.value)
      drawing.value = create(host.value, (name) => style.getPropertyValue(`--z-${name}`).trim())
      theme.observe(document.body, { attributeFilter: ['class'] })
      if (document.fonts.status === 'loading') void document.fonts.ready.then(restyle)
    } catch (error) {
      failed.value = true
      throw error
    }
  })

  onBeforeUnmount(() => {
    theme.disconnect()
    drawing.value?.destroy()
    drawing.value = undefined
  })

  return { drawing, failed }
}
