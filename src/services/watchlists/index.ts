export * as WatchlistService from './watchlist-service'
