import { clsConstants as c } from '@/core/constants'
import type { clsScripDetail } from '@/core/records'
import { clsTradingMethod } from '@/market'
import { segments } from '@/market/segments/segments'
import type { OptionChainParam } from '../derivatives.routes'
import type { ChainSource } from '../public/chain-input'

const { getMappedMarketSegmentId, getSpotFutureSegmentId, getSpotMarketSegmentId } = clsTradingMethod

const onShares = new Map<number, number>([
  [c.C_V_MAPPED_NSE_CASH, c.C_V_MAPPED_NSE_DERIVATIVES],
  [c.C_V_MAPPED_BSE_CASH, c.C_V_MAPPED_BSE_DERIVATIVES],
  [c.C_V_MAPPED_MSX_CASH, c.C_V_MAPPED_MSX_FAO],
])

/** The mapped derivatives segment that belongs to a segment of the app. */
function derivativesOf(segment: number) {
  const mapped = getMappedMarketSegmentId(segment)
  return onShares.get(mapped) ?? getSpotFutureSegmentId(mapped)
}

/** The fields by which an index names its options. */
export interface ChainIndex {
  nToken: string | number
  /** The app's own segment id. */
  nMarketSegmentId: number
  sIndexDesc: string
}

/** The options on an index. They have a symbol of their own, which is found by the index's token. */
export const chainOfIndex = ({ nToken, nMarketSegmentId, sIndexDesc }: ChainIndex): ChainSource => ({
  symbol: sIndexDesc,
  segment: derivativesOf(Number(nMarketSegmentId)),
  expiries: { token: nToken, instrumentName: 'FUTIDX' },
})

/** The options on a share, or on the underlying of a contract; a contract's chain opens at its own expiry. */
export function chainOfScrip(scrip: clsScripDetail): ChainSource {
  const { MktSegId, MapMktSegId, token } = scrip.scripDet
  return {
    symbol: scrip.symbol,
    segment: derivativesOf(MktSegId),
    expiries: { token: Number(scrip.AssetToken) || token, instrumentName: scrip.InstrumentName },
    expiry: scrip.ExpiryDate,
    viewMask: clsTradingMethod.getViewAllowedOptnChain(MapMktSegId),
  }
}

const isDerivatives = (mappedId: number) =>
  getSpotMarketSegmentId(mappedId) > 0 || clsTradingMethod.isCommodityExchange(mappedId)

/** The mapped derivatives segment of an exchange as the scrip master writes it ("NSE", "NSECOMM"); 0 for none. */
function segmentOfExchange(name: string) {
  const plain = (text: string) => text.replaceAll(' ', '').toUpperCase()
  const own = segments.find(
    ({ exchange, mappedId }) => plain(exchange) === plain(name) && isDerivatives(mappedId),
  )
  return own?.mappedId ?? 0
}

/** The options of a symbol as the search lists them. */
export function chainOfSymbol(found: OptionChainParam): ChainSource {
  const { selectContractForOption, distinctOptExpiryDate, selectedIdxOptnChain } = found
  const segment = segmentOfExchange(selectContractForOption.sExchange)
  return {
    symbol: selectContractForOption.sSymbol,
    segment,
    expiries: distinctOptExpiryDate,
    expiry: distinctOptExpiryDate[selectedIdxOptnChain],
    viewMask: clsTradingMethod.getViewAllowedOptnChain(segment),
  }
}
