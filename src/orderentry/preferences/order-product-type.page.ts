import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { checkGuestMode } from '@/core/guest-gate'
import { AnalyticsService } from '@/core/log'
import { g } from '@/core/state'
import { AppsyncDbService } from '@/core/sync'
import { DynamicProductPipe } from '@/core/widgets'
import { hasExits, productIs } from '@/exchange/orders/products'
import { clsTradingMethod } from '@/market'
import { shareSegments } from '@/market/segments/segments'
import type { Option } from '@/ui/components'
import { choose } from '@/ui/overlays'
import { back } from '@/ui/stack'
import { orderPreferences, type ExchangeOrderPreference } from '../public/order-preferences'
import { isSlicingOn, offersSlicing, writeSlicingSwitch } from '../public/slicing-switches'
import { PreferencesScreen, reportFailedSave, stepped, type Direction } from './preferences-screen'

export const orderTypes: Option<string>[] = [
  { value: c.C_S_ORDER_REGULARLOT_MARKET_TEXT, text: 'MARKET' },
  { value: c.C_S_ORDER_REGULARLOT_TEXT, text: 'LIMIT' },
  { value: c.C_S_ORDER_STOPLOSS_MARKET_TEXT, text: 'SL MARKET' },
  { value: c.C_S_ORDER_STOPLOSS_TEXT, text: 'SL LIMIT' },
]

const maxProtection = 99
const withoutPreferences: string[] = [c.C_S_OTSTXT_EXCHANGE_TEXT, c.C_S_MUTUAL_FUND]

/** One tab for each segment of the account. Its text is also the key of the segment's stored entry. */
const getExchange = () =>
  g.User.exchangesList
    .map((name) => {
      const value = clsTradingMethod.getMktSegFromApiExchangeName(name)
      const text = clsTradingMethod.getExchangeNameDesc(value)
      return { value, text, disabled: withoutPreferences.includes(text) }
    })
    .filter(({ text }) => text)

/** Cover and bracket orders need legs, so neither can be a default. */
function loadProductTypeAsPerExchange(segment: number) {
  const suits = (product: string) =>
    product !== '' &&
    !hasExits(product) &&
    (shareSegments.includes(segment) || !productIs(product, 'sharesOnly'))
  const own = (g.ExchManager.dcProductType.getItem(segment) ?? '').split(c.C_S_RECORD_DELIMITER).filter(suits)
  return own.length ? own : g.User.productTypesList.filter(suits)
}

type Choice = 'productType' | 'orderType' | 'protection' | 'slicing'

/**
 * The stored list with what has been changed in this entry: another device may have changed the rest. An exchange that
 * has no entry yet goes to the end.
 */
function withEntry(
  sExchange: string | undefined,
  entry: ExchangeOrderPreference,
  changed: ReadonlySet<string>,
) {
  const list = orderPreferences(sExchange ?? '')
  const stored = list.find(({ exchange }) => exchange === entry.exchange)
  const choices = Object.entries(entry).filter(([name]) => changed.has(name))
  if (stored) Object.assign(stored, Object.fromEntries(choices))
  else list.push(entry)
  return JSON.stringify(list)
}

/** The default product, order type and market protection of each segment, and the slicing switches. */
export class OrderProductTypePage extends PreferencesScreen {
  readonly exchangeAllowedArry = getExchange()
  selMarketSegId = 0
  /** "" while none is chosen. */
  selProductType = ''
  selOrderType: string = c.C_S_ORDER_REGULARLOT_TEXT
  selProtection = '0'
  enableOrderSlicing = false
  showProductType = false
  showOrderType = false
  /** Only what the user has changed is stored. */
  private changed = new Set<Choice>()

  onCreate() {
    void AnalyticsService.setVisitedScreen('ORDER PRODUCT TYPE', 'ORDER_PRODUCT_TYPE')
    return this.load()
  }

  onWillLeave() {
    this.showProductType = this.showOrderType = false
  }

  protected showStored() {
    const tabs = this.exchangeAllowedArry.filter(({ disabled }) => !disabled)
    const first = tabs.find(({ text }) => text === orderPreferences()[0]?.exchange) ?? tabs[0]
    return first && this.changeExchangeData(first.value)
  }

  get hasChanges() {
    return this.changed.size > 0
  }

  get selExchange() {
    return clsTradingMethod.getExchangeNameDesc(this.selMarketSegId)
  }

  get productTypes(): Option<string>[] {
    return loadProductTypeAsPerExchange(this.selMarketSegId).map((value) => ({
      value,
      text: DynamicProductPipe(value) || value,
    }))
  }

  get productText() {
    return DynamicProductPipe(this.selProductType) || this.selProductType || 'Select Product Type'
  }

  get orderTypeText() {
    return orderTypes.find(({ value }) => value === this.selOrderType)?.text
  }

  get hasSlicing() {
    return offersSlicing(this.selMarketSegId)
  }

  async onExchangeChange(segment: number) {
    if (segment === this.selMarketSegId || this.isSaving) return
    if (this.hasChanges) {
      if (!this.checkProtection()) return
      const answer = await this.showPopup()
      if (!answer || (answer === 'save' && !(await this.saveUpdatedOrderPreference()))) return
    }
    await this.changeExchangeData(segment)
  }

  private async changeExchangeData(segment: number) {
    this.selMarketSegId = segment
    this.changed = new Set()
    this.showEntry()
    this.enableOrderSlicing = false
    const isOn = await isSlicingOn(segment)
    if (segment === this.selMarketSegId && !this.changed.has('slicing')) this.enableOrderSlicing = isOn
  }

  private showEntry() {
    const entry = orderPreferences().find(({ exchange }) => exchange === this.selExchange)
    this.selProductType = entry?.productType ?? ''
    this.selOrderType =
      orderTypes.find(({ value }) => value === entry?.orderType)?.value ?? c.C_S_ORDER_REGULARLOT_TEXT
    this.selProtection = Number(entry?.protection) ? String(entry?.protection) : '0'
  }

  onProductTypeChange(product: string) {
    this.selProductType = product
    this.changed.add('productType')
  }

  updateSelOrderType(orderType: string) {
    this.selOrderType = orderType
    this.changed.add('orderType')
  }

  OnEnabledOrderSlicing(isOn: boolean) {
    this.enableOrderSlicing = isOn
    this.changed.add('slicing')
  }

  plusminus(direction: Direction) {
    const value = Number(this.selProtection) || 0
    if (direction === 'plus' ? value < maxProtection : value > 0)
      this.onProtectionPercChange(stepped(this.selProtection, direction))
  }

  onProtectionPercChange(text: string) {
    this.selProtection = text
    if (this.checkProtection()) this.changed.add('protection')
  }

  private checkProtection() {
    const isTooHigh = Number(this.selProtection) > maxProtection
    if (isTooHigh) toastservice.showAtBottom('Protection percentage should be less than 99.')
    return !isTooHigh
  }

  /** Resolves with undefined when the dialog is dismissed, which keeps the changes on show. */
  private showPopup() {
    return choose({
      title: 'Zolt 2',
      message: 'Do you want to save changes?',
      buttons: [
        { text: 'Discard', value: 'discard', look: 'quiet' },
        { text: 'Save', value: 'save' },
      ],
    })
  }

  /** Resolves with whether the choices are stored. After a failure they stay marked, so that "Save" can be tried again. */
  async saveUpdatedOrderPreference() {
    if (this.isSaving || checkGuestMode() || !this.checkProtection()) return false
    const entry: ExchangeOrderPreference = {
      exchange: this.selExchange,
      productType: this.selProductType,
      orderType: this.selOrderType,
      marketSegmentId: this.selMarketSegId,
      selected: true,
      protection: Number(this.selProtection) ? this.selProtection : 0,
    }
    const { changed } = this
    this.isSaving = true
    // Emptied now, so that a change made during the request is marked again.
    this.changed = new Set()
    void AnalyticsService.logActivities('ORDER_PREF', { ...entry })
    const results = await Promise.all([
      AppsyncDbService.changePreferences(({ sExchange }) => ({
        sExchange: withEntry(sExchange, entry, changed),
      })),
      this.saveSlicing(changed),
    ])
    const isSaved = results.every(Boolean)
    this.isSaving = false
    if (isSaved) {
      // Another device may have changed the rest.
      if (!this.hasChanges) this.showEntry()
      toastservice.showAtBottom('Your preferences saved successfully.')
    } else {
      for (const choice of changed) this.changed.add(choice)
      reportFailedSave()
    }
    return isSaved
  }

  /** The switches stay on the phone, whatever becomes of the request. */
  private async saveSlicing(changed: ReadonlySet<Choice>) {
    if (!changed.has('slicing')) return true
    return writeSlicingSwitch(this.selMarketSegId, this.enableOrderSlicing).then(
      () => true,
      () => false,
    )
  }

  /** The header's arrow. The back key leaves without asking. */
  async goBack() {
    const answer = this.hasChanges ? await this.showPopup() : 'discard'
    if (!answer) return
    if (answer === 'save') {
      if (!this.checkProtection()) return
      await this.saveUpdatedOrderPreference()
    }
    if (!this.lifespan.isAway) back()
  }
}
