import { RESPONSE_MSG } from '@/core/constants/broker'
import type { ScripRow } from '@/core/database'
import { AlertService } from '@/core/dialogs'
import { Model } from '@/core/screen'
import { expiryLabel } from '@/scripmaster/public/scrip-names'
import { nonTransactionService } from '@/services'
import { spanFigures, type SpanFigures } from './span-figures'

interface MarginCard {
  /** "NIFTY JAN FUT" */
  title: string
  expiry: string
  figures: SpanFigures
}

/** The card with the margin of a tapped contract. */
export class SpanMarginCard extends Model {
  card?: MarginCard
  isOpen = false
  isLoading = false
  /** The contract that was tapped last; a late reply for another one is dropped. */
  private asked?: ScripRow

  async calculateSpanMargin(row: ScripRow, price: number) {
    if (this.isLoading && this.asked?.nToken === row.nToken) return
    this.asked = row
    this.isLoading = true
    try {
      const { status, result } = await nonTransactionService.getSpanMargin(row.nMarketSegmentId, row.nToken)
      if (this.asked?.nToken !== row.nToken) return
      const margin = result?.[0]
      if (!status) return await AlertService.showAlert(RESPONSE_MSG)
      if (!margin)
        return await AlertService.showAlert('No data Found for the given scrip. Kindly try again later')
      this.card = {
        title: [row.sSymbol, row.nExpiryDate1.slice(2, 5), row.sInstrumentName.slice(0, 3)].join(' '),
        expiry: expiryLabel(row.nExpiryDate1),
        figures: spanFigures(row, margin, price),
      }
      this.isOpen = true
    } catch {
      if (this.asked?.nToken === row.nToken) await AlertService.showAlert(RESPONSE_MSG)
    } finally {
      if (this.asked?.nToken === row.nToken) this.isLoading = false
    }
  }

  close() {
    this.isOpen = this.isLoading = false
    this.asked = undefined
  }
}
