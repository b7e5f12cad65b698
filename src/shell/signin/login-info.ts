import { BrowserService } from '@/core/browser'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { maybe, record, rows, text, typed, type Read } from '@/core/kinds'
import { Model } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { go } from '@/ui/stack'
import { fetchContentFile } from '../public/broker/content-file'
import { openRegistration } from '../public/open-registration'

/** The broker as a member of one exchange or depository. */
const membership = record({ name: text, memberId: text, sebiRegNo: text })
export type Membership = Read<typeof membership>

const memberships = rows(record({ index1: maybe(membership), index2: maybe(membership) }))

/** A market without after-market orders has "NA" as their times, which clients read so. */
const exchangeTimes = rows(
  record({
    /** Spelt as in the content server's file. */
    ExchnageName: text,
    Open: typed,
    Close: typed,
    AmoOpen: typed,
    AmoClose: typed,
  }),
)

/** The broker's information and links on the login screens. */
export class LoginInfo extends Model {
  brokerInfoData: Membership[] = []
  exchangeTimeData: Record<'exchange' | 'marketOpen' | 'marketClose' | 'amoOpen' | 'amoClose', string>[] = []
  aboutUsData = ''
  showExchangeTiming = false
  showAboutPopup = false
  showMemberExchangePopup = false

  /** Loads the files independently. A file that fails leaves its section out. */
  async load() {
    if (!settings.contentServer) return
    await Promise.all([this.loadBrokerInfo(), this.loadTimings(), this.loadAboutUs()])
  }

  private async loadBrokerInfo() {
    const file = await contentFile(`${g.versionId}/${c.C_S_BROKER_INFO_FILE}`)
    this.brokerInfoData = memberships(parsed(file)).flatMap(({ index1, index2 }) =>
      [index1 ?? [], index2 ?? []].flat(),
    )
  }

  private async loadTimings() {
    const time = CommonMethods.getTimeFormat
    const file = await contentFile(`v1/${c.C_S_EXCHANGE_TIME_FILE}`)
    this.exchangeTimeData = exchangeTimes(parsed(file)).map((row) => ({
      exchange: row.ExchnageName,
      marketOpen: time(row.Open),
      marketClose: time(row.Close),
      amoOpen: time(row.AmoOpen),
      amoClose: time(row.AmoClose),
    }))
  }

  private async loadAboutUs() {
    if (!settings.aboutUsUrl) this.aboutUsData = await contentFile(`v1/${c.C_S_ABOUTUS_FILE}`)
  }

  get timingRows() {
    return this.exchangeTimeData.map((row) => [
      row.exchange,
      span(row.marketOpen, row.marketClose),
      span(row.amoOpen, row.amoClose),
    ])
  }
  get memberRows() {
    return this.brokerInfoData.map(({ name, memberId, sebiRegNo }) => [name, memberId, sebiRegNo])
  }

  /** The footer's links, in lines that fit a small phone. Links that are not configured are left out. */
  get linkLines() {
    const { guides, loginDisclaimer } = settings
    return [
      [
        { text: 'Exchange Timings', open: this.showMarketTimings },
        { text: 'About Us', open: this.showAboutUs },
        { text: 'Membership Details', open: this.showMemberExchange },
      ],
      [
        guides?.howtologin && { text: 'How to Login', open: this.openLoginGuide },
        { text: 'Links', open: this.showLinks },
        loginDisclaimer?.title && { text: loginDisclaimer.title, open: this.showDisclaimer },
      ].filter((link) => typeof link === 'object'),
    ]
  }

  showMarketTimings() {
    this.showExchangeTiming = true
  }
  showAboutUs() {
    if (settings.aboutUsUrl) return BrowserService.openBrowser('About Us', settings.aboutUsUrl, 2)
    this.showAboutPopup = true
  }
  showMemberExchange() {
    this.showMemberExchangePopup = true
  }
  showLinks() {
    go('links')
  }
  openLoginGuide() {
    openFresh('How to Login', settings.guides?.howtologin, settings.guides)
  }
  showDisclaimer() {
    openFresh(settings.loginDisclaimer?.title, settings.loginDisclaimer?.url, settings.loginDisclaimer)
  }

  get registration() {
    const text = settings.accountOpening?.ekyctext
    return text
      ? { text, link: 'Click here' }
      : { text: "Haven't registered yet? Click here to", link: 'Register' }
  }

  doRegistration() {
    const { accountOpening } = settings
    openRegistration(accountOpening?.ekyctext ? accountOpening : undefined)
  }
}

/** A line may break between two times, not within one. */
const span = (...times: string[]) => times.map((time) => time.replace(' ', '\u00a0')).join('\u00a0- ')

/** Returns a text file of the content server, or "" when it cannot be loaded. */
export const contentFile = (name: string) => fetchContentFile(name).catch(() => '')

function parsed(file: string): unknown {
  try {
    return JSON.parse(file)
  } catch {
    return undefined
  }
}

/** Opens a page with the in-app browser's cache cleared. */
function openFresh(title = '', url = '', modes: BrowserService.OpenModes = {}) {
  if (url) BrowserService.openLink(title, url, modes, { isFresh: true })
}
