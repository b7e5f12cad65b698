import { clsConstants } from '@/core/constants'
import { route } from '@/ui/stack'

export const initialize = route<{ isUnderWay?: boolean }>(
  clsConstants.C_S_PAGE_ROUTE_INIT,
  () => import('./initialize/initialize.page.vue'),
)
export const certificateIssue = route(
  'certificate-issue',
  () => import('./errors/certificate-issue.page.vue'),
)
export const networkError = route(
  clsConstants.C_S_PAGE_ROUTE_ERRORNETWORK,
  () => import('./errors/network-error.page.vue'),
)
