import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { safely } from '@/core/screen/guard'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'

/** The elements that a rule holds for; all of them without a rule. */
export const CallBackPipe = <T>(list: T[], rule?: (element: T) => boolean) =>
  list && rule ? list.filter((element) => rule(element)) : list

const plainNames = new Set<string>([
  c.C_S_PRODUCTTYPE_INTRADAY_TEXT,
  c.C_S_PRODUCTTYPE_MARGIN_TEXT,
  c.C_S_PRODUCTTYPE_DELIVERY_TEXT,
  c.C_S_PRODUCTTYPE_BRACKET_ORDER_TXT,
  c.C_S_PRODUCTTYPE_MP_TEXT,
  c.C_S_PRODUCTTYPE_CARRYFORWARD_TEXT,
])
const capitalised = (word: string) => word.charAt(0).toUpperCase() + word.slice(1).toLowerCase()

/** What a product is called on screen: by the broker's own name, or "Intraday" for "INTRADAY". */
export const DynamicProductPipe = (product: string) =>
  safely('DynamicProductPipe', 'transform', '', () => {
    if (!product) return ''
    if (g.User.dynamicproductTypes?.length)
      return clsTradingMethod.getDynamicProductTypeName(product.toUpperCase())
    return plainNames.has(product) ? product.replace(/\w\S*/g, capitalised) : product
  })

type Amount = number | string | null | undefined

/** An amount with Indian grouping; "–" when it is unknown. */
export const FormattedNumbersPipe = (value: Amount) =>
  safely<string | number>('FormattedNumbersPipe', 'transform', '–', () =>
    value == null ? '–' : Number(value) === 0 ? 0 : CommonMethods.getNumberWithCurrencyFormat(value),
  )

/** A quantity without the sign that tells bought from sold. */
export const FormattedQtyPipe = (quantity: number) => Math.abs(quantity)

/** "tata  MOTORS ltd" → "Tata Motors Ltd" */
export const CamelCasePipe = (text: string) =>
  safely('CamelCasePipe', 'transform', '', () =>
    text ? text.split(' ').filter(Boolean).map(capitalised).join(' ') : text,
  )

/** An amount with Indian grouping and every decimal that it carries. */
export const CommaFormattedNumberPipe = (value: Amount) =>
  safely<string | null>('CommaFormattedNumberPipe', 'transform', null, () =>
    CommonMethods.getNumberWithCurrencyFormatWithMaxFractionDig(value),
  )
