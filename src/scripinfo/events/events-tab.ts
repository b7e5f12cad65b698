import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import type { clsScripDetail } from '@/core/records'
import { Widget } from '@/core/screen'
import { settings } from '@/core/settings'
import { ArticleReader } from '@/notifications/public/article-reader'
import { articleOf, type ScripNewsItem } from '@/notifications/public/articles'
import { indianNow } from '@/platform/indian-time'
import { CDSServicesProvider, rowsOf } from '@/services/corporate-data'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import { companyPathOf } from '../company'
import { actionKindsOf, type ActionKind, type CorporateAction } from './action-kinds'

const withNews: number[] = [c.C_V_NSE_CASH, c.C_V_NSE_DERIVATIVES, c.C_V_BSE_CASH]

/** The corporate actions on offer: five years back and one ahead. */
function period() {
  const [from, to] = [indianNow(), indianNow()]
  from.setFullYear(from.getFullYear() - 5)
  to.setFullYear(to.getFullYear() + 1)
  return { from: CommonMethods.getCDSDate(from), to: CommonMethods.getCDSDate(to) }
}

/** The news about a scrip's company and its corporate actions. */
export class EventsTab extends Widget<{ scrip: clsScripDetail; shown: boolean }> {
  readonly kinds = actionKindsOf(this.props.scrip)
  readonly showsNews = settings.corporateDataMode > 1 || settings.corporateDataMode < 0
  readonly reader = new ArticleReader()
  scripNews: Loaded<readonly ScripNewsItem[]> = { state: 'loading' }
  /** The kind of action on show. */
  eventActions = this.kinds[0]!.value
  private lists: Partial<Record<string, Loaded<readonly CorporateAction[]>>> = {}
  /** The action in the sheet; it stays there while the sheet slides out. */
  details?: CorporateAction
  showsDetails = false
  private readonly company = companyPathOf(this.props.scrip)

  onCreate() {
    this.observe(
      () => this.props.shown,
      (shown) => shown && this.show(),
    )
    if (this.props.shown) this.show()
  }

  /** Each time the tab is selected it opens on the first kind. */
  private show() {
    this.eventActions = this.kinds[0]!.value
    if (Object.keys(this.lists).length) return
    if (this.showsNews) void this.fetchScripNews()
    for (const kind of this.kinds) if (kind.upcoming) void this.load(kind)
  }

  get list(): Loaded<readonly CorporateAction[]> {
    return this.lists[this.eventActions] ?? { state: 'loading' }
  }

  get kind() {
    return this.kinds.find(({ value }) => value === this.eventActions)!
  }

  /** The kinds as chips, each with the number of its actions that are still ahead. */
  get options() {
    return this.kinds.map(({ value, text }) => ({ value, text, count: this.upcoming(value) || undefined }))
  }

  get count() {
    return this.kinds.reduce((sum, { value }) => sum + this.upcoming(value), 0)
  }

  /** "Board Meeting, Dividend Declared" */
  get corpActionLable() {
    return this.kinds
      .filter(({ value }) => this.upcoming(value))
      .map(({ upcoming }) => upcoming)
      .join(', ')
  }

  /** A list that is still empty is asked for again, unless a request is under way. */
  eventsActionChange(value: string) {
    this.eventActions = value
    const list = this.lists[value]
    if (list?.state !== 'loading' && !list?.data?.length) return this.load(this.kind)
  }

  openDetails(action: CorporateAction) {
    this.details = action
    this.showsDetails = true
  }

  closeDetails() {
    this.showsDetails = false
  }

  openNewsclick(article: ScripNewsItem) {
    this.reader.open(article, this.scripNews.data)
  }

  private upcoming(value: string) {
    return this.lists[value]?.data?.filter(({ isUpcoming }) => isUpcoming).length ?? 0
  }

  private async load(kind: ActionKind) {
    this.lists[kind.value] = loading()
    const actions = this.company ? kind.load(this.company, period()) : Promise.resolve([])
    this.lists[kind.value] = await actions.then(ready, failed(`${kind.text} could not be loaded.`))
  }

  async fetchScripNews() {
    const { company } = this
    const mayHaveNews = company && withNews.includes(this.props.scrip.scripDet.MktSegId)
    this.scripNews = loading()
    const rows = mayHaveNews
      ? CDSServicesProvider.getScripNews(`${company}/10`).then(rowsOf)
      : Promise.resolve([])
    this.scripNews = await rows
      .then((found) => ready(found.map(articleOf)))
      .catch(failed('The news could not be loaded.'))
  }
}
