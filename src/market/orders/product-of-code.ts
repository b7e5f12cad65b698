import { clsConstants as c, type ProductCode } from '@/core/constants'
import { g } from '@/core/state'
import { toWhole, type Numeric } from '../figures/numbers'

/** What a product code is called for shares and for derivatives. */
const names: Record<ProductCode, [forShares: string, forDerivatives: string]> = {
  [c.C_S_PRODUCTTYPE_MARGIN_VALUE]: [c.C_S_PRODUCTTYPE_MARGIN_TEXT, c.C_S_PRODUCTTYPE_INTRADAY_TEXT],
  [c.C_S_PRODUCTTYPE_DELIVERY_VALUE]: [c.C_S_PRODUCTTYPE_DELIVERY_TEXT, c.C_S_PRODUCTTYPE_CARRYFORWARD_TEXT],
  [c.C_S_PRODUCTTYPE_AMO_MARGIN_VALUE]: [
    c.C_S_PRODUCTTYPE_AMO_MARGIN_TEXT,
    c.C_S_PRODUCTTYPE_AMO_INTRADAY_TEXT,
  ],
  [c.C_S_PRODUCTTYPE_AMO_DELIVERY_VALUE]: [
    c.C_S_PRODUCTTYPE_AMO_DELIVERY_TEXT,
    c.C_S_PRODUCTTYPE_AMO_CARRYFORWARD_TEXT,
  ],
  [c.C_S_PRODUCTTYPE_MTF_VALUE]: [c.C_S_PRODUCTTYPE_MTF_TEXT, c.C_S_PRODUCTTYPE_MTF_TEXT],
  [c.C_S_PRODUCTTYPE_MP_VALUE]: [c.C_S_PRODUCTTYPE_MP_TEXT, c.C_S_PRODUCTTYPE_MP_TEXT],
  [c.C_S_PRODUCTTYPE_PTST_VALUE]: [c.C_S_PRODUCTTYPE_PTST_TEXT, c.C_S_PRODUCTTYPE_PTST_TEXT],
  [c.C_S_PRODUCTTYPE_BRACKET_VALUE]: [
    c.C_S_PRODUCTTYPE_BRACKET_ORDER_TXT,
    c.C_S_PRODUCTTYPE_BRACKET_ORDER_TXT,
  ],
}

const shares = new Set<number>([
  c.C_V_NSE_CASH,
  c.C_V_BSE_CASH,
  c.C_V_MSX_CASH,
  c.C_V_DSE_CASH,
  c.C_V_NSEL_DERIVATIVES,
])

/** Back offices from before these know no names for derivatives, and no offers for sale. */
const currentVersions = new Set<string>([
  c.C_S_MANAGER_VER_9105_PLUS,
  c.C_S_MANAGER_VER_9105_INTEGRATED,
  c.C_S_MANAGER_VER_10000,
  c.C_S_MANAGER_VER_10003,
  c.C_S_MANAGER_VER_10004,
  c.C_S_MANAGER_VER_10005,
])

/** The product text of a message's code, with a blank in front: " CARRYFORWARD"; "" for an unknown code. */
export function getProductType(code: string, segment: Numeric) {
  const pair = names[code as ProductCode]
  return pair ? ` ${nameIn(toWhole(segment), code, pair)}` : ''
}

function nameIn(segment: number, code: string, [forShares, forDerivatives]: [string, string]) {
  if (shares.has(segment)) return forShares
  if (code === c.C_S_PRODUCTTYPE_MARGIN_VALUE || code === c.C_S_PRODUCTTYPE_DELIVERY_VALUE) {
    if (!currentVersions.has(g.User.managerVersion)) return forShares
    if (segment === c.C_V_OFS_IPO_BONDS) return c.C_S_PRODUCTTYPE_OFS_TXT
  }
  return forDerivatives
}
