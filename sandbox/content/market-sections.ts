interface Section {
  tabName: string
  title: string
  items: { title: string; text: string; img: string; link: string; openmode: number }[]
}

const titles = ['Learn', 'Offers', 'Reports']

/** Sections of the broker's own on the markets page; none unless a test asks for them. */
export const marketSections = {
  list: [] as Section[],
  show(count: number): void {
    marketSections.list = titles.slice(0, count).map((title) => ({
      tabName: title,
      title: `${title} with Zolt Practice`,
      items: [1, 2, 3].map((number) => ({
        title: `${title} ${number}`,
        text: 'A few words about what stands behind this card.',
        img: `{http}/content/banners/${number}`,
        link: '{http}/pages/guide',
        openmode: number - 1,
      })),
    }))
  },
}
