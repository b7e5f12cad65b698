import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { toWhole, type Numeric } from '../figures/numbers'
import { filledIn, userPlaceholders } from './link-placeholders'

/** A page that the broker has configured, with the values for the placeholders in its address. */
export interface BrokerageLink {
  url?: string
  /** 1 for a Base64 query, 2 for an encrypted one; any other leaves it in plain. */
  type?: Numeric
  mktsegid?: Numeric
  series?: string
  producttype?: string
  transactiontype?: Numeric
  quantity?: Numeric
  price?: Numeric
  brokerage?: Numeric
  legIndicator?: Numeric
  instrument?: string
  priceLocator?: Numeric
}

/** The finished address of a configured page; undefined when its template has no query or encryption fails. */
export function getBrokerageURL(link: BrokerageLink) {
  const [base = '', template] = link.url?.split('?') ?? []
  if (template == null) return undefined
  const query = filledIn(template, [
    ...userPlaceholders(),
    [c.C_S_LINK_MKTSEGID, link.mktsegid],
    [c.C_S_LINK_SERIES, link.series],
    [c.C_S_LINK_PRODUCTTYPE, link.producttype],
    [c.C_S_LINK_TRANSACTIONTYPE, link.transactiontype],
    [c.C_S_LINK_QTY, link.quantity],
    [c.C_S_LINK_PRICE, link.price],
    [c.C_S_LINK_BROKERAGE, link.brokerage],
    [c.C_S_LINK_LEGINDICATOR, link.legIndicator],
    [c.C_S_LINK_INSTRUMENT, link.instrument],
    [c.C_S_LINK_PRICELOCATOR, link.priceLocator || c.C_S_LINK_PRICELOCATOR],
  ])
  const type = toWhole(link.type)
  if (type === 1) return `${base}?type=1&enct=${CommonMethods.EncodeToBase64(query)}`
  if (type !== 2) return `${base}?${query}`
  const encrypted = CommonMethods.TripleDESEncrypt(query)
  return encrypted ? `${base}?type=2&enct=${encrypted}` : undefined
}
