// The market model: what segments, prices, dates, orders and scrips are called and how they are shown.

export * from './segments/segment-ids'
export * from './segments/exchange-names'
export * from './segments/permissions'
export * from './positions/position-groups'

export * from './figures/decimals'
export * from './figures/rupees'
export * from './figures/changes'
export * from './positions/mark-to-market'

export * from './second-counts'
export * from './date-texts'
export * from './feed-fields'
export * from './chart-data'

export * from './orders/products'
export * from './orders/product-of-code'
export * from './orders/order-words'
export * from './orders/order-messages'
export * from './orders/order-handover'

export * from './scrips/scrip-description'
export * from './scrips/full-description'
export * from './scrips/scrip-lookup'
export * from './scrips/security-info'
export * from './scrips/contract-info'

export * from './orders/status-colours'
export * from './orders/price-alerts'
export * from './links/depository-links'
export * from './links/configured-links'
