import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { safely } from '@/core/screen'
import { fixedProductDescription } from '@/market/orders/products'

/** A product's description without the broker's remarks. */
export const ProductDescriptionPipe = (product: string) =>
  safely('ProductDescriptionPipe', 'transform', '', () =>
    product.trim() === c.C_S_PRODUCTTYPE_OFS_TXT ? 'Offer for Sale' : fixedProductDescription(product),
  )

/** "st" for 1, "th" for 11. */
export const NumberSuffixPipe = (day: number | string) => CommonMethods.getNumberSuffix(day)
/** An older spelling. */
export { NumberSuffixPipe as NumerSuffixPipe }

/** "5th Mar'24" */
export const FormattedEqsipDatePipe = (date: Date) =>
  safely('FormattedEqsipDatePipe', 'transform', '', () => {
    const day = date.getDate()
    if (Number.isNaN(day)) throw new RangeError('not a date')
    const month = CommonMethods.getAlphaMonth(date.getMonth())
    return `${day}${NumberSuffixPipe(day)} ${month}'${String(date.getFullYear()).slice(2)}`
  })
