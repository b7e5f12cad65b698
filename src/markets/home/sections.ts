import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'
import { issueSource } from '@/ipo/public/issues'
import type { OpenModes } from '@/core/browser/browser-service'

/** A part of the markets page, and its tab. */
export interface MarketSection {
  value: string
  text: string
  /** The id of its element; guests have a tab for what they are then asked to log in for. */
  anchor?: string
}

/** One of the broker's own sections, as tabInfo.json has it. */
export interface OwnSection {
  tabName: string
  title?: string
  items?: OwnSectionItem[]
}
export interface OwnSectionItem extends OpenModes {
  title?: string
  text?: string
  img?: string
  link?: string
}

export const ownSections = () => (g.tabInfoData as Partial<OwnSection>[]).filter(hasName)
const hasName = (section: Partial<OwnSection>): section is OwnSection => Boolean(section.tabName)

export const anchorOf = ({ tabName }: OwnSection) => `dv${tabName}`

/** The sections that the user may see, in the order of the page. */
export function offeredSections(): MarketSection[] {
  const { ipoOnOff, cmotIpoMode } = issueSource()
  const { isGuestUser, exchangesList } = g.User
  const section = (value: string, text: string, anchor?: string) => ({ value, text, anchor })
  return [
    ...ownSections().map((own) => section(own.tabName, own.tabName, anchorOf(own))),
    section('indices', 'Indices', 'dvIndices'),
    section('vistrel', 'Vis Trel', 'dvVisTrel'),
    section('Deravaviz', 'Dera Vaviz', 'dvDeravaviz'),
    section('screener', 'Screeners', 'dvScreeners'),
    section('news', 'News', 'dvNews'),
    ...(g.CMOTMode ? [section('events', 'Events', 'dvEvents')] : []),
    ...(ipoOnOff || cmotIpoMode ? [section('ipo', 'IPO', 'dvIPO')] : []),
    ...(g.mfAllowed && !isGuestUser ? [section('nfo', 'NFO', 'dvNFO')] : []),
    ...(isGuestUser ? [section('ofs', 'OFS')] : []),
    ...(!isGuestUser && exchangesList.includes(c.C_S_NSE_OTS) ? [section('ofs', 'OFS', 'dvOFS')] : []),
  ]
}
