import { watch } from 'vue'
import { current } from '@/ui/stack'

/** The names of the current screen and the one before it. */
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
