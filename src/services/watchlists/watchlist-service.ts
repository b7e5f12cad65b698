// The functions of WatchlistService.

export * from './lists'
export * from './scrips-of-list'
export * from './changes'
export * from './fund-lists'
export * from './scrip-search'
