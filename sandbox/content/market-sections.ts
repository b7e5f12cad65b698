interface Picture {
  img: string
  name?: string
  text?: string
  link?: string
  linkMode?: number
  cssClass?: string
}

type Content =
  | { type: 'text'; title: string; text: string; banners?: Picture[] }
  | ({ type: 'image'; title: string; banners?: Picture[] } & Picture)
  | { type: 'iframe'; title: string; url: string; height?: number }

interface Section {
  tabName: string
  title: string
  items: { title: string; text: string; img: string; link: string; openmode: number }[]
  banners?: Picture[]
  content?: Content[]
}

const titles = ['Learn', 'Offers', 'Reports']
const img = (number: number) => `{http}/content/banners/${number}`
const link = '{http}/pages/guide'

/** One of every form that a section can have. */
const examples: Pick<Section, 'banners' | 'content'> = {
  banners: [
    { name: 'New: Gold SIP', text: 'From <b>₹ 500</b> a month', img: img(1), link, linkMode: 2 },
    { name: 'Markets close early', text: 'On Friday at 13:00', img: img(2) },
    { img: img(3), link, linkMode: 1, cssClass: 'fullimg' },
  ],
  content: [
    {
      type: 'text',
      title: 'Before you trade',
      text: `<p>Decide <em>before</em> you buy:</p><ul><li>when you would sell</li><li>how much you can lose</li></ul><p><a href="${link}">More about it</a></p>`,
      banners: [{ img: img(2), name: 'A guide for beginners', link, linkMode: 2 }],
    },
    { type: 'image', title: 'The week ahead', img: img(3), link, linkMode: 0 },
    // This broker has no encrypted page, so the app says that the page could not be loaded.
    { type: 'iframe', title: 'Calendar', url: 'https://calendar.example/', height: 200 },
  ],
}

/** Sections of the broker's own on the markets page; none unless a test asks for them. */
export const marketSections = {
  list: [] as Section[],
  show(count: number): void {
    marketSections.list = titles.slice(0, count).map((title, place) => ({
      tabName: title,
      title: `${title} with Zolt Practice`,
      items: [1, 2, 3].map((number) => ({
        title: `${title} ${number}`,
        text: 'A few words about what stands behind this card.',
        img: img(number),
        link,
        openmode: number - 1,
      })),
      ...(place ? {} : examples),
    }))
  },
}
