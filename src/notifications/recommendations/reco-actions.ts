import { toastservice } from '@/core/dialogs'
import { askToGoOn } from '@/core/dialogs/question'
import { checkGuestMode } from '@/core/guest-gate'
import { logError } from '@/core/log'
import { oneAtATime } from '@/core/one-at-a-time'
import { Model } from '@/core/screen'
import { shareSegments } from '@/market/segments/segments'
import { openRecommendedCartOf, openRecommendedOrder } from '@/orderentry/public/open-recommended-order'
import { sideOf } from '@/orderentry/public/recommended-order'
import { openWebPage } from '@/shell/public/open-web-page'
import { ArticleReader } from '../public/article-reader'
import type { RecoStep } from '../public/recommendation-steps'
import type { Recommendation } from './recommendation'

const question = 'This is a follow up recommendation, have you executed the original Order cart?'

/** What a tap on a recommendation does. */
export class RecoActions extends Model {
  /** The recommendation whose steps are listed. */
  tempItem?: Recommendation
  readonly news = new ArticleReader()
  private readonly whileFree = oneAtATime()

  /** The button of a card: acts on the step that it shows. */
  showOrderEntry(reco: Recommendation) {
    const [step] = reco.steps
    if (step) return this.act(reco, step, reco.steps.length > 1)
  }

  /** The button of a step in the list of follow-ups. */
  showChildOrderEntry(reco: Recommendation, step: RecoStep) {
    this.tempItem = undefined
    return this.act(reco, step, step.id !== reco.id)
  }

  recoFollowUpShow(reco?: Recommendation) {
    this.tempItem = reco
  }

  /** The open steps go on with what the broker says now. Those of a call that is not in the latest list close. */
  followReload(rows: readonly Recommendation[]) {
    const { tempItem } = this
    if (tempItem) this.tempItem = rows.find(({ id }) => id === tempItem.id)
  }

  showRecoFile({ reportUrl }: RecoStep) {
    return openWebPage(reportUrl)
  }

  /** The server has news of shares only. */
  hasNews({ scrip }: Recommendation) {
    return scrip !== undefined && shareSegments.includes(Number(scrip.scripDet.MktSegId))
  }

  async recoPopup({ scrip }: Recommendation) {
    if (scrip && !(await this.news.openScrip(scrip.scripDet, { heading: scrip.symbol })))
      toastservice.showAtBottom('There is no news of this scrip.')
  }

  private async act(reco: Recommendation, step: RecoStep, isFollowUp: boolean) {
    // Its button may have been drawn yesterday.
    if (reco.isOver) return toastservice.showAtBottom('This recommendation is no longer valid.')
    if (!step.cartId) return this.openTicket(reco, step)
    if (isFollowUp && checkGuestMode()) return
    if (isFollowUp && !(await askToGoOn('Follow up recommendation', question, ['Yes', 'No']))) return
    await this.whileFree(() => openRecommendedCartOf(step.cartId, step.id).then(() => {}))
  }

  private openTicket({ scrip }: Recommendation, step: RecoStep) {
    try {
      const side = sideOf(step.advice ?? '')
      if (!scrip || !side) throw new Error('No order is advised.')
      const { entryPrice, stopLossPrice, targetPrice, id } = step
      const prices = { price: entryPrice, slprice: stopLossPrice, sqprice: targetPrice }
      openRecommendedOrder(side, { scrip: '', ...prices, recoId: id }, scrip)
    } catch (error) {
      logError('RecommendationPage', 'showOrderEntry', error)
      toastservice.showAtBottom('Unable to open order entry, kindly contact administrator.')
    }
  }
}
