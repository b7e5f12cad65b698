import { asking } from '@/core/http'
import { rows } from '@/core/kinds'
import { path } from '../gateway'
import type { ScanQuery } from '../records'
import * as kinds from '../records/screeners'
import { lists } from '../records/shapes'
import { getResult } from './calls'

export const getAppZoltScannerDetails = () =>
  getResult('getAppZoltScannerDetails', 'v1/getAppZoltScannerDetails', rows(kinds.screenerGroup))

/** A list for each exchange. */
export const getIndexSectorList = () =>
  getResult('getIndexSectorList', 'v1/getIndexSectorList', lists(kinds.indexSector))

/** The scrips that a scan finds, with their prices as they are now. */
export const getAnalyticsData = ({ segment, index, scan, instrument, expiry }: ScanQuery) =>
  getResult(
    'getAnalyticsData',
    asking(path`v1/getAnalyticsData/ZoltScreener/${segment}/${index}/${scan}/${instrument}/${expiry}`),
    kinds.scanResults,
  )
