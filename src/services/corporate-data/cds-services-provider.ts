// Everything behind the name CDSServicesProvider: the corporate-data server.

export * from './companies'
export * from './corporate-actions'
export * from './news'
export * from './market-statistics'
export * from './public-issues'
export * from './fund-analytics'
export * from './snapshots'
