import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { toWhole, type Numeric } from '../figures/numbers'
import { given } from './contract-parts'

type Text = Numeric | null | undefined

/** Instruments that the strike, or nothing at all, tells well enough. */
const unnamed = new Set<string>([
  '',
  'EQ',
  c.C_S_INSTRUMENT_EQUITIES_TEXT,
  c.C_S_INSTRUMENT_EQUITY_TEXT,
  c.C_S_INSTRUMENT_OPTIDX_TEXT,
  c.C_S_INSTRUMENT_OPTCUR_TEXT,
  c.C_S_INSTRUMENT_OPTSTK_TEXT,
  c.C_S_INSTRUMENT_OPTFUT_TEXT,
  c.C_S_INSTRUMENT_OPTCOM_TEXT,
])

/** What follows a symbol in lists: " 25 JAN 2024 FUT ", " 25 JAN 2024 21500 CE", or " " for a share. */
export function formatScripDesc(
  expiry: Text,
  instrument: string,
  optionType: Text,
  strike: Text,
  segment?: Numeric,
) {
  const isExchangeCommodity = [c.C_V_NSECOMM_DERIVATIVES, c.C_V_BSECOMM_DERIVATIVES].some(
    (id) => id === toWhole(segment),
  )
  const parts = [
    given(expiry) && CommonMethods.getFormattedExpirydate(String(expiry)),
    unnamed.has(instrument) ? '' : isExchangeCommodity ? instrument : instrument.slice(0, 3),
    given(strike),
  ]
  return ['', ...parts.filter(Boolean), given(optionType)].join(' ')
}

/** Segments whose yearly range is shown; contracts have the range of their whole life. */
const yearly = new Set<number>([
  c.C_V_NSE_CASH,
  c.C_V_BSE_CASH,
  c.C_V_DSE_CASH,
  c.C_V_MSX_CASH,
  c.C_V_OFS_IPO_BONDS,
])

export const getLifeTimeHighCaption = (segment: Numeric) => (yearly.has(toWhole(segment)) ? '52W H' : 'LT H')
export const getLifeTimeLowCaption = (segment: Numeric) => (yearly.has(toWhole(segment)) ? '52W L' : 'LT L')
