import { menuController } from '@ionic/vue'
import { computed, defineAsyncComponent, watch } from 'vue'
import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'
import { frame } from '@/ui/frame'
import { current, depth } from '@/ui/stack'

/** There is no way past these but through them. */
const gates: string[] = [
  c.C_S_PAGE_ROUTE_INIT,
  c.C_S_PAGE_ROUTE_SIGNIN,
  c.C_S_PAGE_ROUTE_MPIN,
  'addendum-and-notice',
]

const isInside = ({ sessionId, logonSuccessFlag, isGuestUser } = g.User) =>
  sessionId !== '' && (logonSuccessFlag || isGuestUser)

/** The side menu is for whoever is in the app, client or guest. */
export const offersMenu = computed(
  () => isInside() && !gates.includes(current.value?.name ?? c.C_S_PAGE_ROUTE_INIT),
)

/** Above another screen, a finger from the edge leads back. */
export const opensBySwipe = computed(() => offersMenu.value && depth.value === 1)

/** The side menu can wait until the first screen stands. */
export function loadMenu() {
  if (frame.sideMenu) return
  frame.sideMenu = defineAsyncComponent(() => import('./side-menu.vue'))
  // Whatever opens a screen, the menu must not lie above it.
  watch(current, () => void menuController.close())
}
