import { clsConstants } from '@/core/constants'
import { route } from '@/ui/stack'

export const mpinLogin = route(clsConstants.C_S_PAGE_ROUTE_MPIN, () => import('./mpinlogin.page.vue'))
export const setMpin = route<{ id?: string }>(
  clsConstants.C_S_PAGE_ROUTE_SETMPIN,
  () => import('./setmpin.page.vue'),
)
export const changeMpin = route(clsConstants.C_S_PAGE_ROUTE_CHANGEMPIN, () => import('./changempin.page.vue'))
