import { path } from '../gateway'
import type { AdvancesAndDeclines, IndexSectorRow, ScanQuery, ScanResult, ScreenerGroupRow } from '../records'
import { getResult } from './calls'

export const getAppZoltScannerDetails = () =>
  getResult<ScreenerGroupRow[]>('getAppZoltScannerDetails', 'v1/getAppZoltScannerDetails')

/** A list for each exchange. */
export const getIndexSectorList = () =>
  getResult<IndexSectorRow[][]>('getIndexSectorList', 'v1/getIndexSectorList')

/** The scrips that a scan finds. */
export const getAnalyticsData = ({ segment, index, scan, instrument, expiry }: ScanQuery) =>
  getResult<ScanResult[] | AdvancesAndDeclines>(
    'getAnalyticsData',
    path`v1/getAnalyticsData/ZoltScreener/${segment}/${index}/${scan}/${instrument}/${expiry}`,
  )
