import { clsConstants as c } from '@/core/constants'
import { clsScripDetail } from '@/core/records'

/** A scrip with a given segment and token; by default a share on the NSE that has futures and options. */
export function scrip(segment: number, token: number, fields: Partial<clsScripDetail> = {}) {
  const detail = Object.assign(new clsScripDetail(), {
    symbol: 'RELIANCE',
    InstrumentName: 'EQUITIES',
    ISIN: 'INE002A01018',
    FOExists: 1,
    ...fields,
  })
  detail.scripDet.MktSegId = segment
  detail.scripDet.token = token
  detail.formatScripDisplayName()
  return detail
}

export const onNse = () => scrip(c.C_V_NSE_CASH, 2885)
export const onBse = () => scrip(c.C_V_BSE_CASH, 500325)
export const future = () =>
  scrip(c.C_V_NSE_DERIVATIVES, 35001, { InstrumentName: 'FUTSTK', AssetToken: 2885, ExpiryDate: '27JUN2024' })
export const indexFuture = () =>
  scrip(c.C_V_NSE_DERIVATIVES, 35002, { InstrumentName: 'FUTIDX', AssetToken: 26000, ISIN: '' })
export const crude = () => scrip(c.C_V_MCX_DERIVATIVES, 44, { InstrumentName: 'FUTCOM', ISIN: '' })
