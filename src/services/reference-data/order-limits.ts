import { asking } from '@/core/http'
import { rows } from '@/core/kinds'
import { g } from '@/core/state'
import type { Numeric } from '@/market/figures/numbers'
import { path, unread } from '../gateway'
import type { CautionAnswer, MarginPlusQuery, MarginPlusScrip } from '../records'
import * as kinds from '../records/order-limits'
import { get, getResult, post } from './calls'

// What decides about an order is never a kept reply, which could be from before the last change.

export const getMarginPlusParams = (of: MarginPlusQuery) =>
  getResult(
    'getMarginPlusParams',
    asking(
      path`v1/getMarginPlusParams/${of.segment}/${of.token}/${of.instrument}/${of.symbol}/${of.series}/` +
        path`${of.expiry}/${of.strike}/${of.optionType}/${of.moneyMode}/${of.productCode}`,
    ),
    rows(kinds.marginPlusParams),
  )

export const getMarginPlusParamsForOptions = (of: MarginPlusScrip) =>
  getResult(
    'getMarginPlusParamsForOptions',
    asking(
      path`v1/getMarginPlusParamsForOptions/${of.segment}/${of.token}/${of.instrument}/${of.symbol}/${of.expiry}/${of.strike}`,
    ),
    kinds.marginPlusOptions,
  )

/** One contract, by the app's own segment id. */
export const getBanOfScrip = (segment: number, token: Numeric) =>
  getResult('getBanOfScrip', asking(path`v1/getBannedScripStatus/${segment}/${token}`), rows(kinds.ban))

export const getGSMGradeCategory = (mappedSegment: number, token: Numeric) =>
  getResult(
    'getGSMGradeCategory',
    asking(path`v1/getGSMGradeCategory/${mappedSegment}/${token}`),
    kinds.surveillanceGrade,
  )

export const setCautionaryMsgDetails = (answer: CautionAnswer) =>
  post('setCautionaryMsgDetails', 'v1/setCautionaryMsgDetails', answer, unread)

export const marketStatus = () =>
  get('marketStatus', asking(`${g.LocalComId}v1/marketStatus`), { data: rows(kinds.marketStatus) })
