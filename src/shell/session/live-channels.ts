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

/** Rebuilds the order rules, which depend on the rights in the current user record. */
export function setExchangeRules() {
  g.ExchManager = markRaw(new clsExchManager(HttpService, null))
}

/** Opens the price feed for the current user. The old connection is closed first: it carries the old user's token. */
export function openPrices() {
  clsCommunicatorProvider.disConnectBroadcast()
  clsCommunicatorProvider.loadCommunicator()
}
