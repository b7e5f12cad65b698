import { clsConstants } from '@/core/constants'
import { route } from '@/ui/stack'

/** `canReturn`: the screen below is a login too, so the back key leads there instead of out of the app. */
export const signin = route<{ canReturn?: boolean }>(
  clsConstants.C_S_PAGE_ROUTE_SIGNIN,
  () => import('./signin.page.vue'),
)
