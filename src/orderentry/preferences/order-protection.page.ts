import { AnalyticsService } from '@/core/log'
import { safely } from '@/core/screen'
import { g } from '@/core/state'
import { AppsyncDbService } from '@/core/sync'
import { back } from '@/ui/stack'
import { PreferencesScreen, reportFailedSave, stepped, type Direction } from './preferences-screen'

/** The JSON object in `UserPreference.sOrder`. Other members are written back as they were read. */
interface OrderProtectionPreference {
  productType?: string
  protectionPerc?: number | string
}

const maxProtection = 99.99

/** Anything but a JSON object counts as nothing stored. */
function parsed(sOrder: string | undefined): OrderProtectionPreference {
  const stored = safely<unknown>('OrderProtectionPage', 'parse', null, () => JSON.parse(sOrder || 'null'))
  const isObject = stored && typeof stored === 'object' && !Array.isArray(stored)
  return isObject ? stored : { productType: '', protectionPerc: '' }
}

/** One market protection for the whole account. There is no save button: going back saves. */
export class OrderProtectionPage extends PreferencesScreen {
  protectionPerc = '0'
  defaultPerc = '0'
  /** What going back stores; undefined keeps the stored percentage. */
  private chosen?: string = undefined

  onCreate() {
    void AnalyticsService.setVisitedScreen('ORDER PROTECTION', 'ORDER_PROTECTION')
    return this.load()
  }

  onBack() {
    void this.goBack()
    return true
  }

  protected showStored() {
    const { protectionPerc } = parsed(g.User.userPreference?.sOrder)
    this.defaultPerc = Number(protectionPerc) ? String(protectionPerc) : '0'
    this.resetProtection()
  }

  plusminus(direction: Direction) {
    const value = Number(this.protectionPerc) || 0
    if (direction === 'plus' ? value >= maxProtection : value <= 0) return
    const next = Math.min(Number(stepped(this.protectionPerc, direction)), maxProtection)
    this.protectionPerc = this.chosen = next.toFixed(2)
  }

  /** A value that is too high stays in the field, but is not stored. */
  setProtection(text: string) {
    this.protectionPerc = text
    const value = parseFloat(text)
    if (!Number.isNaN(value)) this.chosen = value > maxProtection ? undefined : value.toFixed(2)
  }

  resetProtection() {
    this.protectionPerc = this.defaultPerc
    this.chosen = undefined
  }

  async goBack() {
    if (this.isSaving) return
    this.isSaving = true
    if (this.form.state === 'ready' && !g.User.isGuestUser) await this.save()
    this.isSaving = false
    if (!this.lifespan.isAway) back()
  }

  private async save() {
    const change = this.chosen === undefined ? undefined : { protectionPerc: this.chosen }
    const isSaved = await AppsyncDbService.changePreferences(({ sOrder }) => ({
      sOrder: JSON.stringify({ ...parsed(sOrder), ...change }),
    }))
    if (change && !isSaved) reportFailedSave()
  }
}
