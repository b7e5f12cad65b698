import { clsConstants as c } from '@/core/constants'
import { count, maybe, oneOf, record, rows, text, token, type Read } from '@/core/kinds'
import { g } from '@/core/state'
import { issueSource } from '@/ipo/public/issues'
import { bannersIn } from './banner'

/** A part of the markets page, and its tab. */
export interface MarketSection {
  value: string
  text: string
  /** The id of its element; guests have a tab for what they are then asked to log in for. */
  anchor?: string
}

const contentItem = record({
  type: oneOf('text', 'image', 'iframe'),
  title: text,
  /** Of a text; may be simple HTML. */
  text,
  img: text,
  link: text,
  linkMode: token,
  /** Of a frame. */
  url: text,
  /** In pixels. */
  height: count,
  /** A strip of pictures above the text or the picture. */
  banners: bannersIn,
})
export type ContentItem = Read<typeof contentItem>

/** An unencrypted page could be replaced on its way by anybody. */
const hasContent = ({ type, text: words, img, url }: ContentItem) =>
  type === 'iframe' ? /^https:\/\//i.test(url) : Boolean(type === 'image' ? img : type && words)

/** One of the broker's own sections, as tabInfo.json has it. */
const ownSection = record({
  tabName: text,
  title: text,
  banners: bannersIn,
  items: rows(
    record({
      title: text,
      text,
      img: text,
      link: text,
      openmode: maybe(token),
      openmodeios: maybe(token),
    }),
  ),
  content: (value) => rows(contentItem)(value).filter(hasContent),
})
export type OwnSection = Read<typeof ownSection>
export type OwnSectionItem = OwnSection['items'][number]

export const ownSections = () => rows(ownSection)(g.tabInfoData).filter(({ tabName }) => tabName)

export const anchorOf = ({ tabName }: Pick<OwnSection, 'tabName'>) => `dv${tabName}`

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
