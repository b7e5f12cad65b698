import { checkGuestMode } from '@/core/guest-gate'
import { clsScripDetail } from '@/core/records'
import { chartScreen } from '../derivatives.routes'

/** Opens a scrip's chart with a copy of its record, in which missing contract fields have defaults. */
export function openChart(scrip: clsScripDetail, { allowGuests = false } = {}) {
  if (!allowGuests && checkGuestMode()) return
  const charted = new clsScripDetail()
  charted.scripDet.MktSegId = scrip.scripDet.MktSegId
  charted.scripDet.token = scrip.scripDet.token
  const { symbol, Series, InstrumentName, ExpiryDate } = scrip
  Object.assign(charted, { symbol, Series, InstrumentName, ExpiryDate })
  charted.StrikePrice = Number(scrip.StrikePrice) ? scrip.StrikePrice : '-1'
  charted.OptionType = scrip.OptionType || 'NA'
  charted.MarketLot = scrip.MarketLot || 1
  charted.PriceTick = scrip.PriceTick || 1
  chartScreen.go(charted)
}
