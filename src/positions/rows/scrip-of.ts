import type { TradingPair } from '@/account/position'
import { CommonMethods } from '@/core/common'
import { toastservice } from '@/core/dialogs'
import { HttpService } from '@/core/http'
import { clsTradingMethod } from '@/market'
import { scripStore } from '@/services'

/** Looks up the scrip of a position. When that fails it tells the user and returns nothing. */
export async function scripOf({ exchange, token }: Pick<TradingPair, 'exchange' | 'token'>) {
  const row = await clsTradingMethod
    .getScripInfoElasticSearch({ scrips: [{ mkt: exchange, token }] }, HttpService, scripStore)
    .then(
      ({ result }) => result[0],
      () => undefined,
    )
  if (row) return CommonMethods.getScripObject(row).scripDetail
  toastservice.showAtBottom('Unable to get scrip details.')
}
