import { clsConstants as c } from '@/core/constants'
import { indianToday } from '@/platform/indian-time'
import type { Route } from './routes'

const banksWithModes: string[] = [
  c.C_S_PNBHOLD_BANKID,
  c.C_S_INGHOLD_BANKID,
  c.C_S_SIBHOLD_BANKID,
  c.C_S_CBIHOLD_BANKID,
  c.C_S_OBCHOLD_BANKID,
  c.C_S_INDIANHOLD_BANKID,
  c.C_S_HDFCS2S_BANKID,
  c.C_S_ANDHRA_BANKID,
  c.C_S_UBIHOLD_BANKID,
  c.C_S_BOBHOLD_BANKID,
]

/** The broker's gateway settings. No gateway call supplies them so far. */
export interface GatewayConstants {
  chargesTransactions?: boolean
  /** The day of the month on which a hold ends. */
  expiryDay?: number
  showsReleasableAmount?: boolean
}

/** Which bank-specific sections apply to a route. Some codes match in any letter case, others only exactly. */
export function bankProfile(
  { id, nBlockThirdParty }: Route,
  mode: string,
  { chargesTransactions = false, expiryDay, showsReleasableAmount = false }: GatewayConstants = {},
  today = indianToday(),
) {
  const code = id.toUpperCase()
  const isUpi = mode === 'UP'
  const isExactly = (...codes: string[]) => codes.includes(id)
  const day = (date: number) =>
    new Date(today.getFullYear(), today.getMonth(), date).toLocaleDateString('en-US')
  const expires = code.trim() === c.C_S_INGHOLD_BANKID && expiryDay !== undefined
  const isCharged = chargesTransactions && (isExactly(c.C_S_ATOMPG_BANKID, 'BILL') || code === 'TECHVIEW1')
  const hasLedger = !isUpi && isExactly(c.C_S_BOBHOLD_BANKID)
  return {
    ModeSecVisible: !isUpi && banksWithModes.includes(code),
    AmountSecVisible: !isExactly(c.C_S_CBIHOLD_BANKID, c.C_S_BANK_ID_UCOHOLDSYNC),
    ExpiryDateSecVisible: expires && !isUpi,
    ExpiryDateText: expires ? `(${day(today.getDate())} to ${day(expiryDay)})` : '',
    ModeHoldSecEnable: code === c.C_S_ANDHRA_BANKID,
    ModeReleaseSecEnable: code === c.C_S_ANDHRA_BANKID,
    AccountNoSecVisible: isUpi || nBlockThirdParty === '1',
    needsBrokerCode: code === c.C_S_BOMHOLD_BANKID || code === 'FED',
    TransactionChrgSecVisible: isCharged,
    TotalAmountSecVisible: isCharged,
    CheckBalanceSecVisible: !isUpi && isExactly(c.C_S_SIBHOLD_BANKID, c.C_S_BOBHOLD_BANKID),
    LedgerBalanceSecVisible: hasLedger,
    ReleasableAmountSecVisible: hasLedger && showsReleasableAmount,
  }
}
