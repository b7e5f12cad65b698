/*
 * Turns the gateway's limit lines or the buying-power groups into labelled sections, and the limit
 * lines also into the totals below them. Limit figures are looked up by caption in the full list,
 * so the captions here must match the gateway's text. Group lines skip that lookup and keep their
 * own order and text. The functions hold no state; the page calls them again with the data it was
 * handed.
 */
import { amountText } from '@/market/figures/figure-texts'
import { shortAmount, twoDecimals } from '@/market/figures/money'
import type { LimitLine } from '@/services'
import type { BuyingPowerGroup } from '../home/buying-power'
import { amountAt, figureOf, type Figure } from '../limit-lines'

export interface Section extends Figure {
  /**
   * The page compares this with the id of the open section. Groups bring their own.
   */
  id: number
  /**
   * Empty for a section without a breakdown.
   */
  lines: Figure[]
}

/**
 * The gateway sends each position caption three times, and only the order tells them apart:
 * margin utilisation, booked profit, mark-to-market profit.
 */
const occurrences = { margin: 0, booked: 1, markToMarket: 2 }

/** The nine sections of the detailed layout, numbered from 1. */
export function limitSections(all: readonly LimitLine[]): Section[] {
  const amounts = (...captions: string[]) => captions.map((caption) => figureOf(all, caption, amountText))
  // The label serves both as the caption to look up and as the text shown. With "Equity" and
  // occurrence 2, the third "Equity Position" line supplies the mark-to-market profit.
  const positions = (occurrence: number, ...markets: string[]) =>
    markets.map((market) => {
      const label = `${market} Position`
      return { label, value: twoDecimals(amountAt(all, label, occurrence)) }
    })
  // The heading's own amount is found by the same caption that is shown, and is shortened unless
  // another format is passed.
  const section = (caption: string, lines: Figure[] = [], format = shortAmount) => ({
    ...figureOf(all, caption, format),
    lines,
  })
  // The order decides the ids: "Deposit" becomes 1 and "Funds withdrawal/Allocation" 9. A section
  // inserted in between shifts the later ids, and a screen opened with one of them would show a
  // different section.
  return [
    section(
      'Deposit',
      amounts(
        'Cash Deposit',
        'Notional Deposit',
        'Adhoc Deposit',
        'Overdraft Limit',
        'Misc. Deposit',
        'Manual Collateral',
      ),
    ),
    section(
      'Collateral',
      amounts(
        'DP Collateral',
        'Pool Collateral',
        'SAR Collateral',
        'DP Pledged Collateral',
        'Pool Pledged Collateral',
        'Maximum Collateral Limit',
      ),
    ),
    section('Credit For Sale', amounts('DP CFS', 'Pool CFS', 'SAR CFS', 'Maximum CFS Limit')),
    section('Option CFS', amounts('Maximum Option CFS')),
    section(
      'Limit Utilization',
      positions(occurrences.margin, 'Equity', 'Derivative', 'Commodity', 'Currency'),
      amountText,
    ),
    section(
      'MTM Profit/Loss',
      positions(occurrences.markToMarket, 'Equity', 'Commodity', 'Currency', 'Derivative'),
    ),
    section(
      'Booked Profit/Loss',
      positions(occurrences.booked, 'Equity', 'Derivative', 'Commodity', 'Currency'),
    ),
    section('Funds Transferred Today'),
    section('Funds withdrawal/Allocation'),
  ].map((one, at) => ({ ...one, id: at + 1 }))
}

/** The figures below the sections. */
export const limitTotals = (all: readonly LimitLine[]): Figure[] => [
  figureOf(all, 'Total Trading Power Limit', amountText),
  figureOf(all, 'Multiplier', twoDecimals),
  figureOf(all, 'Total Utilization', shortAmount),
  figureOf(all, 'Net Available Funds', amountText),
  figureOf(all, 'For Allocation/Withdrawal', amountText),
]

/** The lines of a group are shown as the gateway sent them. */
export const groupSections = (groups: readonly BuyingPowerGroup[]): Section[] =>
  groups.map(({ id, header_name, value, data }) => ({
    id,
    label: header_name,
    value,
    lines: data.map(({ sName, nValue }) => ({ label: sName, value: String(nValue ?? '–') })),
  }))
