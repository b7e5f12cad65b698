import { clsConstants } from '@/core/constants'
import { AlertService } from '@/core/dialogs'
import { safely } from '@/core/screen/guard'
import { settings } from '@/core/settings'
import { d } from '@/core/state'
import { app } from '@/platform/app'
import { root } from '@/ui/stack'

type RootScreen = 'WATCHLIST' | 'SIGNIN' | 'MPIN' | 'NOTICE' | 'MARKET' | 'ORDERS' | 'PORTFOLIO'

/** Start-up puts the watchlist service behind this: it lies above the core. */
export const watchlists = { exist: async () => false }

/** The back key on a screen below which there is none: to the watchlist, or out of the app. */
export const backButton = (screen: RootScreen) =>
  safely('BackButtonService', 'backButton', undefined, async () => {
    const hasOwnHome = ['MARKET', 'ORDERS', 'PORTFOLIO'].includes(screen)
    if (hasOwnHome && (await watchlists.exist())) return root(clsConstants.C_S_PAGE_ROUTE_WATCHLIST)
    const title = settings.alertTitle || d.AppName
    if (await AlertService.showAlertWithCallback('Do you want to exit the app?', title)) await app.exit()
  })
