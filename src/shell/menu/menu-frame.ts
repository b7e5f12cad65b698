import { computed, defineAsyncComponent, shallowRef, watch } from 'vue'
import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'
import { frame } from '@/ui/frame'
import { closeMenu } from '@/ui/overlays/presented'
import { current, depth } from '@/ui/stack'

/** Screens that the user must not be able to skip through the menu. */
const gates: string[] = [
  c.C_S_PAGE_ROUTE_INIT,
  c.C_S_PAGE_ROUTE_SIGNIN,
  c.C_S_PAGE_ROUTE_MPIN,
  'addendum-and-notice',
]

const isInside = ({ sessionId, logonSuccessFlag, isGuestUser } = g.User) =>
  sessionId !== '' && (logonSuccessFlag || isGuestUser)

/** The side menu is available during a session, registered or guest. */
export const offersMenu = computed(
  () => isInside() && !gates.includes(current.value?.name ?? c.C_S_PAGE_ROUTE_INIT),
)

/** Above another screen, a swipe from the edge goes back instead. */
export const opensBySwipe = computed(() => offersMenu.value && depth.value === 1)

/** It moves while it opens, closes or follows a finger. */
export const menuState = shallowRef<'closed' | 'moving' | 'open'>('closed')

/** True from the moment the menu begins to open until it has closed. */
export const isMenuOpen = computed(() => menuState.value !== 'closed')

/** Loads the side menu lazily, after the first screen. */
export function loadMenu() {
  if (frame.sideMenu) return
  frame.sideMenu = defineAsyncComponent(() => import('./side-menu.vue'))
  // Close the menu whenever the screen changes.
  watch(current, () => void closeMenu())
}
