import { defineAsyncComponent } from 'vue'
import { frame } from '@/ui/frame'

/** The side menu can wait until the first screen stands. */
export function loadMenu() {
  frame.sideMenu ??= defineAsyncComponent(() => import('./side-menu.vue'))
}
