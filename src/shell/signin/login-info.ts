import { BrowserService } from '@/core/browser'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { HttpService } from '@/core/http'
import { Model } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { phoneKind } from '@/platform/runtime'
import { linksScreen } from '../screen-names'
import { go } from '@/ui/stack'

/** The broker as a member of one exchange or depository. */
export interface Membership {
  name: string
  memberId: string
  sebiRegNo: string
}

interface ExchangeTimes {
  /** The content server spells it so. */
  ExchnageName: string
  Open: string
  Close: string
  AmoOpen: string
  AmoClose: string
}

/** What the login screens tell about the broker, and where their links lead. */
export class LoginInfo extends Model {
  brokerInfoData: Membership[] = []
  exchangeTimeData: { exchange: string; market: string; amo: string }[] = []
  aboutUsData = ''
  showExchangeTiming = false
  showAboutPopup = false
  showMemberExchangePopup = false

  /** Each file stands alone; one that does not come leaves its part out. */
  async load() {
    if (!settings.contentServer) return
    const aboutUs = settings.aboutUsUrl ? '' : file(`v1/${c.C_S_ABOUTUS_FILE}`)
    const memberships = list<{ index1?: Membership; index2?: Membership }>(
      await file(`${g.versionId}/${c.C_S_BROKER_INFO_FILE}`),
    )
    this.brokerInfoData = memberships.flatMap(({ index1, index2 }) => [index1 ?? [], index2 ?? []].flat())
    const times = list<ExchangeTimes>(await file(`v1/${c.C_S_EXCHANGE_TIME_FILE}`))
    this.exchangeTimeData = times.map((row) => ({
      exchange: row.ExchnageName,
      market: `${CommonMethods.getTimeFormat(row.Open)} - ${CommonMethods.getTimeFormat(row.Close)}`,
      amo: `${CommonMethods.getTimeFormat(row.AmoOpen)} - ${CommonMethods.getTimeFormat(row.AmoClose)}`,
    }))
    this.aboutUsData = await aboutUs
  }

  /** All that the links at the foot offer; what the broker has not configured is left out. */
  get links() {
    const { guides, loginDisclaimer } = settings
    return [
      { text: 'Exchange Timings', open: this.showMarketTimings },
      { text: 'About Us', open: this.showAboutUs },
      { text: 'Membership Details', open: this.showMemberExchange },
      guides?.howtologin && { text: 'How to Login', open: this.openLoginGuide },
      { text: 'Links', open: () => go(linksScreen) },
      loginDisclaimer?.title && { text: loginDisclaimer.title, open: this.showDisclaimer },
    ].filter((link) => typeof link === 'object')
  }

  showMarketTimings() {
    this.showExchangeTiming = this.exchangeTimeData.length > 0
  }
  showAboutUs() {
    if (settings.aboutUsUrl) return BrowserService.openBrowser('About Us', settings.aboutUsUrl, 2)
    this.showAboutPopup = true
  }
  showMemberExchange() {
    this.showMemberExchangePopup = true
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

  /** Opening an account, where the broker offers that online; else asking to be called. */
  doRegistration() {
    const { ekyctext, ekycurl, ekyctitle = '', ...modes } = settings.accountOpening ?? {}
    if (ekyctext && ekycurl) BrowserService.openLink(ekyctitle, ekycurl, modes)
    else if (settings.registerLink) {
      void BrowserService.openBrowser('User Registration', settings.registerLink, phoneKind === 'ios' ? 2 : 1)
    } else go(c.C_S_PAGE_ROUTE_REGISTER)
  }
}

const file = (name: string) =>
  HttpService.getStaticFile(`${settings.contentServer}${g.SubLocalComId || g.LocalComId}${name}`).catch(
    () => '',
  )

function list<T>(text: string): T[] {
  try {
    const rows: unknown = JSON.parse(text)
    return Array.isArray(rows) ? (rows as T[]) : []
  } catch {
    return []
  }
}

/** Opens a page without anything that the in-app browser has kept of it. */
function openFresh(title = '', url = '', { openmode, openmodeios }: BrowserService.OpenModes = {}) {
  if (!url) return
  if (parseInt(String(openmode), 10) === 0) go('iframe-container', { url, menuName: title })
  else {
    const mode = phoneKind === 'ios' ? (openmodeios ?? 2) : (openmode ?? 1)
    void BrowserService.openBrowserURLHide(title, url, mode)
  }
}
