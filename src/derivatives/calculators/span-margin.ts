/*
 * Loads the margin of a tapped derivatives contract and keeps it as a card to show. Each load
 * records the contract's key, and its reply counts only while that key is still recorded: a tap on
 * another contract replaces it, closing clears it. A failed load ends in an alert and leaves the
 * card as it was.
 */
import { RESPONSE_MSG } from '@/core/constants/broker'
import type { ScripRow } from '@/core/database'
import { AlertService } from '@/core/dialogs'
import { Model } from '@/core/screen'
import { expiryLabel, strikeOf } from '@/scrips/public/scrip-names'
import { nonTransactionService } from '@/services'
import { keyOfRow } from '@/services/scrips'
import { spanFigures, type SpanFigures } from './span-figures'

interface MarginCard {
  /** "NIFTY JAN FUT" */
  title: string
  /** "25 JAN '24 21500 CE" */
  contract: string
  figures: SpanFigures
}

/** The card with the margin of a tapped contract. */
export class SpanMarginCard extends Model {
  card?: MarginCard
  isOpen = false
  /** The contract whose margin is being loaded. A late reply for another one is dropped. */
  private asked = ''

  isLoading(row: ScripRow) {
    return this.asked === keyOfRow(row)
  }

  async calculateSpanMargin(row: ScripRow, price: number) {
    if (this.isLoading(row)) return
    this.asked = keyOfRow(row)
    const reply = await nonTransactionService
      .getSpanMargin(row.nMarketSegmentId, row.nToken)
      .catch(() => undefined)
    if (!this.isLoading(row)) return
    // Cleared before the checks below, so that the contract can be tapped again after an alert.
    this.asked = ''
    const margin = reply?.result?.[0]
    if (!reply?.status) return AlertService.showAlert(RESPONSE_MSG)
    if (!margin) return AlertService.showAlert('No data Found for the given scrip. Kindly try again later')
    this.card = {
      title: [row.sSymbol, row.nExpiryDate1.slice(2, 5), row.sInstrumentName.slice(0, 3)].join(' '),
      contract: [expiryLabel(row.nExpiryDate1), strikeOf(row), row.sOptionType].filter(Boolean).join(' '),
      figures: spanFigures(row, margin, price),
    }
    this.isOpen = true
  }

  close() {
    this.isOpen = false
    // Also drops a reply still on its way, which would open the card again.
    this.asked = ''
  }
}
