import { clsConstants as c, type Product } from '@/core/constants'
import type { DynamicProductType } from '@/core/records'
import { g } from '@/core/state'
import { toWhole } from '../figures/numbers'

const intraday = c.C_S_PRODUCTTYPE_MARGIN_VALUE
const delivery = c.C_S_PRODUCTTYPE_DELIVERY_VALUE
const amoIntraday = c.C_S_PRODUCTTYPE_AMO_MARGIN_VALUE
const amoDelivery = c.C_S_PRODUCTTYPE_AMO_DELIVERY_VALUE

/** Every product by the app's text for it: the platform's code, the name on its tab, and a line of description. */
// prettier-ignore
const products: Record<Product, [code: string, name: string, description: string]> = {
  [c.C_S_PRODUCTTYPE_MARGIN_TEXT]:           [intraday,    'Intraday',     'Buy & Sell Today'],
  [c.C_S_PRODUCTTYPE_INTRADAY_TEXT]:         [intraday,    'Intraday',     'Buy & Sell Today'],
  [c.C_S_PRODUCTTYPE_DELIVERY_TEXT]:         [delivery,    'Delivery',     'Hold Long term'],
  [c.C_S_PRODUCTTYPE_CARRYFORWARD_TEXT]:     [delivery,    'Carryforward', 'Till Expiry'],
  [c.C_S_PRODUCTTYPE_MTF_TEXT]:              [c.C_S_PRODUCTTYPE_MTF_VALUE,     'MTF',     'Margin Trading Funding'],
  [c.C_S_PRODUCTTYPE_MP_TEXT]:               [c.C_S_PRODUCTTYPE_MP_VALUE,      'Cover',   'Cover'],
  [c.C_S_PRODUCTTYPE_BRACKET_ORDER_TXT]:     [c.C_S_PRODUCTTYPE_BRACKET_VALUE, 'Bracket', 'Bracket'],
  [c.C_S_PRODUCTTYPE_PTST_TEXT]:             [c.C_S_PRODUCTTYPE_PTST_VALUE,    'BTST',    'Buy Today & Sell Tomorrow'],
  [c.C_S_PRODUCTTYPE_PTST_MAIN_TEXT]:        ['',          '',             'Buy Today & Sell Tomorrow'],
  [c.C_S_PRODUCTTYPE_AMO_MARGIN_TEXT]:       [amoIntraday, amoIntraday,    amoIntraday],
  [c.C_S_PRODUCTTYPE_AMO_INTRADAY_TEXT]:     [amoIntraday, amoIntraday,    amoIntraday],
  [c.C_S_PRODUCTTYPE_AMO_DELIVERY_TEXT]:     [amoDelivery, amoDelivery,    amoDelivery],
  [c.C_S_PRODUCTTYPE_AMO_CARRYFORWARD_TEXT]: [amoDelivery, amoDelivery,    amoDelivery],
  // Orders of their own kind, which carry no code.
  [c.C_S_PRODUCTTYPE_SIP_TXT]:               ['',          'SIP',          'Invest Regularly'],
  [c.C_S_PRODUCTTYPE_OFS_TXT]:               ['',          'OFS',          ''],
  MULTILEGORDER:                             ['',          'Multileg',     ''],
}

/** The code of a product that orders carry; "" for any other text. */
export const getProductTypeValue = (product: string) => products[product.trim() as Product]?.[0] ?? ''

/** The name of a product for brokers that give it none of their own; "" for any other text. */
export const getProductTypeName = (product: string) => products[product.trim() as Product]?.[1] ?? ''

/** The app's own description of a product. */
export const fixedProductDescription = (product: string) => products[product.trim() as Product]?.[2] ?? ''

/** The broker's remark on a product, or else the app's own description. */
export function getProductTypeDescription(product: string) {
  const text = product.trim()
  const isBtst = text === c.C_S_PRODUCTTYPE_PTST_TEXT
  const remark = brokersProducts()
    .find(({ sDefaultProductType: name }) => name.toUpperCase() === text || (isBtst && isPtst(name)))
    ?.sRemarks?.trim()
  return remark && !['NULL', 'undefined'].includes(remark) ? remark : fixedProductDescription(text)
}

/** A product under the broker's own name; the text itself when it has none. */
export const getDynamicProductTypeName = (product: string) => brokersProduct(product)?.sDescription || product

/** The place of a product in the broker's order; nothing when it has none. */
export function getDynamicProductTypeSequence(product: string) {
  const place = brokersProduct(product)?.nDefaultProductSequence
  return place == null ? undefined : toWhole(place)
}

const brokersProducts = (): DynamicProductType[] => g.User.dynamicproductTypes
const isPtst = (name: string) => name.toUpperCase() === c.C_S_PRODUCTTYPE_PTST_MAIN_TEXT

/** The platform says PTST where the app says BTST. */
const brokersProduct = (product: string) =>
  brokersProducts().find(({ sDefaultProductType: name }) =>
    isPtst(name) ? product === c.C_S_PRODUCTTYPE_PTST_TEXT : name.toUpperCase() === product,
  )

export const getAllProductType = () => [
  c.C_S_PRODUCTTYPE_MARGIN_TEXT,
  c.C_S_PRODUCTTYPE_DELIVERY_TEXT,
  c.C_S_PRODUCTTYPE_MTF_TEXT,
  c.C_S_PRODUCTTYPE_MP_TEXT,
  c.C_S_PRODUCTTYPE_PTST_TEXT,
  c.C_S_PRODUCTTYPE_INTRADAY_TEXT,
  c.C_S_PRODUCTTYPE_CARRYFORWARD_TEXT,
  c.C_S_PRODUCTTYPE_OFS_TXT,
  c.C_S_PRODUCTTYPE_BRACKET_ORDER_TXT,
]
