import { asking } from '@/core/http'
import { g } from '@/core/state'
import type { Numeric } from '@/market/numbers'
import { path } from '../gateway'
import type {
  CautionAnswer,
  MarginPlusOptions,
  MarginPlusParamsRow,
  MarginPlusQuery,
  MarginPlusScrip,
  MarketStatusRow,
  SurveillanceGrade,
} from '../records'
import { get, getResult, post } from './calls'

export const getMarginPlusParams = (of: MarginPlusQuery) =>
  getResult<MarginPlusParamsRow[]>(
    'getMarginPlusParams',
    path`v1/getMarginPlusParams/${of.segment}/${of.token}/${of.instrument}/${of.symbol}/${of.series}/` +
      path`${of.expiry}/${of.strike}/${of.optionType}/${of.moneyMode}/${of.productCode}`,
  )

export const getMarginPlusParamsForOptions = (of: MarginPlusScrip) =>
  getResult<MarginPlusOptions>(
    'getMarginPlusParamsForOptions',
    path`v1/getMarginPlusParamsForOptions/${of.segment}/${of.token}/${of.instrument}/${of.symbol}/${of.expiry}/${of.strike}`,
  )

/** One contract, by the app's own segment id. The row's only column has no name, and is 0 when it is not banned. */
export const getBanOfScrip = (segment: number, token: Numeric) =>
  getResult<{ '': Numeric }[]>('getBanOfScrip', path`v1/getBannedScripStatus/${segment}/${token}`)

export const getGSMGradeCategory = (mappedSegment: number, token: Numeric) =>
  getResult<SurveillanceGrade>('getGSMGradeCategory', path`v1/getGSMGradeCategory/${mappedSegment}/${token}`)

export const setCautionaryMsgDetails = (answer: CautionAnswer) =>
  post('setCautionaryMsgDetails', 'v1/setCautionaryMsgDetails', answer)

/** Never a kept reply: a market opens at a moment that counts. */
export const marketStatus = () =>
  get<MarketStatusRow[]>('marketStatus', asking(`${g.LocalComId}v1/marketStatus`))
