import { h } from 'vue'
import type { Loader } from './routes'

/** A placeholder for a screen that is not built yet: `route('ipo', later('IPO'))`. */
export const later =
  (title: string): Loader =>
  async () => {
    const { default: Notice } = await import('./notice.vue')
    return { default: () => h(Notice, { title, text: 'This part is not there yet.' }) }
  }
