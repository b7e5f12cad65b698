import type { MarketmainPage } from './marketmain.page'

/** How to load each section again that has failed. */
export function failedSections(page: MarketmainPage) {
  const { screeners, news, calendar, issues } = page
  const sections: [hasFailed: boolean, load: () => unknown][] = [
    [page.favouriteDetails.state === 'failed', page.loadFavourites],
    [screeners.favScreeners.state === 'failed', screeners.fetchFavScreeners],
    [news.hasFailed, news.load],
    [calendar.events.state === 'failed', calendar.getEventData],
    [issues.hasFailed, issues.ipo.load],
    [issues.nfoList.state === 'failed', issues.fetchNFOWatchList],
    [issues.ofsList.state === 'failed', issues.fetchOFSData],
  ]
  return sections.filter(([hasFailed]) => hasFailed).map(([, load]) => load)
}
