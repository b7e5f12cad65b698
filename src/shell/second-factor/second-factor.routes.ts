import { clsConstants } from '@/core/constants'
import { route } from '@/ui/stack'

export const secondFactor = route(clsConstants.C_S_PAGE_VERIFY_2FA, () => import('./verify2fa.page.vue'))
