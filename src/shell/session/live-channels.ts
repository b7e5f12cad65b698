import { markRaw } from 'vue'
import { HttpService } from '@/core/http'
import { g } from '@/core/state'
import { clsExchManager } from '@/exchange'
import { clsCommunicatorProvider, SocketIoServiceService } from '@/feed'
import { endAlerts } from './alert-hook'
import { whenSessionEnds } from './session-end'

whenSessionEnds(() => clsCommunicatorProvider.disConnectBroadcast())
whenSessionEnds(() => SocketIoServiceService.disconnect())
whenSessionEnds(endAlerts)

/** The order rules follow the rights in the user record, so each login and each guest gets new ones. */
export function setExchangeRules() {
  g.ExchManager = markRaw(new clsExchManager(HttpService, null))
}

/** Prices for whoever is in the user record now. A channel is never handed on: the next person gets his own. */
export function openPrices() {
  clsCommunicatorProvider.disConnectBroadcast()
  clsCommunicatorProvider.loadCommunicator()
}
