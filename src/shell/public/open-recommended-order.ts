import { ParamService } from '@/core/browser'
import { toastservice } from '@/core/dialogs'
import { logError } from '@/core/log'
import { g } from '@/core/state'
import { lookUpScrips } from '@/services/scrips'
import { go } from '@/ui/stack'
import { recommendedOrder, type Recommendation } from '../recommendation/recommended-order'

/**
 * Takes a recommendation to the order ticket. While nobody is logged in it waits: the first screen after the login
 * takes it up.
 */
export async function doPushBuySellAction(action: string, payload: Recommendation) {
  const [segment = '', token = ''] = payload.scrip.split('$')
  if (!g.User.OCToken) {
    g.pushOEObj = {
      Action: action,
      MktSegId: segment,
      Token: token,
      NotificationPrice: payload.price ?? '',
      RecoId: payload.recoId ?? '',
      notificationobj: payload,
    }
    return
  }
  const scrips = await lookUpScrips([{ nMarketSegmentId: segment, nToken: token }]).catch(
    (error: unknown) => {
      logError('AppComponent', 'doPushBuySellAction', error)
      toastservice.showAtBottom('Unable to get scrip details.')
      return []
    },
  )
  const scrip = scrips.at(-1)
  if (!scrip) return
  ParamService.myParam = recommendedOrder(action, payload, scrip)
  go('orderentry')
}
