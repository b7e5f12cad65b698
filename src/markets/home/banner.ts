import { BrowserService } from '@/core/browser'
import { record, rows, text, token, type Read } from '@/core/kinds'

/** A card or a picture of the broker's that leads to a page. */
const banner = record({
  name: text,
  /** May be simple HTML. */
  text,
  img: text,
  link: text,
  /** 0 the frame page, 1 (or none) the system browser, 2 the in-app browser. */
  linkMode: token,
  /** "fullimg": the picture alone. */
  cssClass: text,
})
export type BannerItem = Read<typeof banner>

/** Those that have something to show. */
export const bannersIn = (value: unknown) =>
  rows(banner)(value).filter((item) => item.img || (!isPicture(item) && (item.name || item.text)))

export const isPicture = ({ name, text: words, cssClass }: BannerItem) =>
  cssClass === 'fullimg' || (!name && !words)

export function openBannerUrl({ name, link, linkMode }: Pick<BannerItem, 'name' | 'link' | 'linkMode'>) {
  if (link) BrowserService.openLink(name, link, { openmode: linkMode, openmodeios: linkMode })
}
