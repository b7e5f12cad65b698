import { shortAmount } from '@/market/figures/money'
import type { Numeric } from '@/market/figures/numbers'
import { RefusedRead, TransactionService, type BuyingPowerLine } from '@/services'

export interface BuyingPowerGroup {
  /** The group's position, from 0. */
  id: number
  header_name: string
  value: string
  data: BuyingPowerLine[]
}

export async function loadBuyingPower(periodicityId: Numeric): Promise<BuyingPowerGroup[]> {
  const { status, data } = await TransactionService.getPeridiocityWiseBuyingPower(periodicityId)
  if (String(status).toUpperCase() !== 'SUCCESS') throw new RefusedRead()
  const lines = data?.data ?? []
  return lines
    .filter(({ sReferenceHeader, nId }) => !sReferenceHeader && nId !== 0)
    .map(({ sName, nValue }, id) => ({
      id,
      header_name: sName,
      value: shortAmount(nValue),
      data: lines.filter(({ sReferenceHeader }) => sReferenceHeader === sName),
    }))
}
