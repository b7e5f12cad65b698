import type { clsScripDetail } from '@/core/records'
import { Model } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import type { clsTouchlineResponse } from '@/feed'
import { pageAddress } from '@/platform/browser'

const messageCode = 'chartiq-bCast'
const noPage = 'about:blank'

interface Source {
  id: string | number
  name: string
  endpoint: string
}

/** The configured charts of other companies; one without a name if only an address is set. */
function sources(): Source[] {
  if (settings.chartSources.length) return settings.chartSources
  return settings.chartUrl ? [{ id: '', name: '', endpoint: settings.chartUrl }] : []
}

/** The parameters that such a chart takes, in this order. */
const parametersOf = ({ scripDet }: clsScripDetail) => ({
  broadcastMode: settings.chartBroadcast,
  range: 'y',
  ver: 'v1',
  mode: 'adv',
  pid: 21,
  mktsegid: scripDet.MktSegId,
  tkn: scripDet.token,
  period: 1,
  interval: settings.chartDataInterval,
  style: settings.chartStyle,
  span: '',
  continuous: '',
  title: 'y',
  headsup: 'y',
  xaxis: 'y',
  yaxis: 'y',
  hdr: 'y',
  zoom: 'y',
  buysell: 'n',
  theme: g.defaultTheme === 'light' ? 'd' : 'n',
  group: 'g1',
  apikey: settings.chartApiKey,
  uid: g.User.userId,
})

/** A chart that another company draws in a frame. The app passes each new trade on to it. */
export class OutsideChart extends Model {
  readonly sources = sources()
  chartUrl = noPage
  _selectedChartId: Source['id'] = ''
  private scrip?: clsScripDetail
  private frame?: HTMLIFrameElement
  private lastTick?: clsTouchlineResponse
  private lastTickLTT = ''

  /** Otherwise the app draws its own chart. */
  get isChartIQ() {
    return this.sources.length > 0
  }

  start(scrip: clsScripDetail) {
    this.scrip = scrip
    this.lastTick = undefined
    this.lastTickLTT = ''
    const preferred = this.sources.find(({ id }) => String(id) === String(g.User.chartEndpoint))
    this.setChartUrl(preferred ?? this.sources[0])
  }

  getChartUrl(id: Source['id']) {
    this.setChartUrl(this.sources.find((source) => source.id === id))
  }

  private setChartUrl(source?: Source) {
    if (!source || !this.scrip) return
    this._selectedChartId = source.id
    const parameters = Object.entries(parametersOf(this.scrip)).map(
      ([name, value]) => `${name}=${encodeURIComponent(value)}`,
    )
    this.chartUrl = pageAddress(source.endpoint + parameters.join('&'))
  }

  /** A price that was posted before the page had loaded did not reach it. */
  onLoad(frame: HTMLIFrameElement) {
    this.frame = frame
    this.lastTickLTT = ''
    if (this.lastTick) this.sendDataToChart(this.lastTick)
  }

  receiveTick(quote: clsTouchlineResponse) {
    if (this.isChartIQ && settings.chartBroadcast === 'n') this.sendDataToChart(quote)
  }

  /** Only trades are passed on, not changes of the best bid and offer. */
  sendDataToChart(quote: clsTouchlineResponse) {
    this.lastTick = quote
    const target = this.frame?.contentWindow
    if (!target || !this.scrip || quote.LTT === this.lastTickLTT) return
    this.lastTickLTT = quote.LTT
    const { MktSegId, token } = this.scrip.scripDet
    const { LUT, LTT, LTP, LTQ, Volume, ClosePrice, OpenPrice, HighPrice, LowPrice } = quote
    const data = { Scrip: { MktSegId, Token: token }, LUT, LTT, LTP, LTQ, Volume, ClosePrice }
    target.postMessage({ messageCode, data: { ...data, OpenPrice, HighPrice, LowPrice } }, '*')
  }

  /** The page asks for the latest price. */
  receiveChartIQMessage({ data, source }: MessageEvent) {
    const asked = (data as { messageCode?: unknown } | undefined)?.messageCode === messageCode
    if (asked && source === this.frame?.contentWindow && this.lastTick) this.sendDataToChart(this.lastTick)
  }
}
