import type { TradingPair } from '@/account/position'
import { asLongAs } from '@/core/as-long-as'
import { CommonMethods } from '@/core/common'
import { toastservice } from '@/core/dialogs'
import { HttpService } from '@/core/http'
import { clsTradingMethod } from '@/market'
import { scripStore } from '@/services'

/** Looks up the scrip of a position. When that fails it tells a user who still waits for it, and returns nothing. */
export async function scripOf(
  { exchange, token }: Pick<TradingPair, 'exchange' | 'token'>,
  isAwaited = () => true,
) {
  const lookUp = clsTradingMethod
    .getScripInfoElasticSearch({ scrips: [{ mkt: exchange, token }] }, HttpService, scripStore)
    .then(
      ({ result }) => result[0],
      () => undefined,
    )
  const row = await asLongAs(isAwaited, lookUp)
  if (row) return CommonMethods.getScripObject(row).scripDetail
  if (isAwaited()) toastservice.showAtBottom('Unable to get scrip details.')
}
