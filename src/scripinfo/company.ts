import { isEquity } from '@/account/holdings'
import { CommonMethods } from '@/core/common'
import type { clsScripDetail } from '@/core/records'

/** The segment of the company's shares, as the corporate-data server names it: "NSE_EQ". */
const getAssetMktSegmentId = ({ scripDet }: clsScripDetail) =>
  CommonMethods.getAssetExchangeName(scripDet.MktSegId)

/** The token of the company's share. A contract names it as its underlying. */
const getAssetToken = (scrip: clsScripDetail) => (isEquity(scrip) ? scrip.scripDet.token : scrip.AssetToken)

const isOnIndex = ({ InstrumentName, spotIndex }: clsScripDetail) =>
  Number(spotIndex) === 1 || InstrumentName.trim().toUpperCase().endsWith('IDX')

/**
 * Begins the address of every corporate-data request: "/NSE_EQ/2885". Undefined for what has no company behind it, such
 * as an index, a currency or a commodity; nothing is requested for those.
 */
export function companyPathOf(scrip: clsScripDetail) {
  const hasCompany = CommonMethods.getScripSegmentType(scrip.scripDet.MktSegId) && !isOnIndex(scrip)
  const token = getAssetToken(scrip)
  return hasCompany && Number(token) ? `/${getAssetMktSegmentId(scrip)}/${token}` : undefined
}
