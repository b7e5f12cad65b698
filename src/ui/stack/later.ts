import { h } from 'vue'
import type { Loader } from './routes'

/** Stands in for a screen that is still to be built: `route('ipo', later('IPO'))`. */
export const later =
  (title: string): Loader =>
  async () => {
    const { default: Notice } = await import('./notice.vue')
    return { default: () => h(Notice, { title, text: 'This part is not there yet.' }) }
  }
