// The market model: what segments, prices, dates, orders and scrips are called and how they are shown.

export * from './segment-ids'
export * from './exchange-names'
export * from './permissions'
export * from './position-groups'

export * from './decimals'
export * from './rupees'
export * from './changes'
export * from './mark-to-market'

export * from './second-counts'
export * from './date-texts'
export * from './feed-fields'
export * from './chart-data'

export * from './products'
export * from './product-of-code'
export * from './order-words'
export * from './order-messages'
export * from './order-handover'

export * from './scrip-description'
export * from './full-description'
export * from './scrip-lookup'
export * from './security-info'
export * from './contract-info'

export * from './status-colours'
export * from './price-alerts'
export * from './depository-links'
export * from './configured-links'
