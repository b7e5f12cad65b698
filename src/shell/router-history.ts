import { watch } from 'vue'
import { current } from '@/ui/stack'

/** Which screens were in view, by name: the present one and the one before. */
export const RouterHistoryService = {
  previousUrl: '',
  currentUrl: '',

  initRouterListening() {
    this.currentUrl = current.value?.name ?? ''
    watch(current, (screen) => {
      this.previousUrl = this.currentUrl
      this.currentUrl = screen?.name ?? ''
    })
  },

  getPreviousUrl() {
    return this.previousUrl
  },
}
