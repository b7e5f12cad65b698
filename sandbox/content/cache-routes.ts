interface CacheRoute {
  id: string
  /** Part of the addresses for which this route holds. */
  url: string
  ttl: number
  unit: 's' | 'm' | 'h' | 'd'
  /** Another one than before makes phones drop what they kept. */
  flushId: string
  /** "db" keeps replies over a restart. */
  type: 'db' | 'memory'
  reqDiff: string
}

const route = (
  id: string,
  url: string,
  ttl: number,
  unit: CacheRoute['unit'],
  type: CacheRoute['type'] = 'memory',
) => ({ id, url, ttl, unit, flushId: '1', type, reqDiff: '' }) satisfies CacheRoute

/** How long phones may show a reply again. Lists of the client's own are shown at once and then asked for anew. */
export const cacheRoutes: readonly CacheRoute[] = [
  route('ORDERS', 'v1/orders?', 5, 'm'),
  route('MULTILEG', 'v1/multilegOrders?', 5, 'm'),
  route('GTD', 'v1/gtdOrders?', 5, 'm'),
  route('SIP', 'v1/eqsipOrders?', 5, 'm'),
  route('POSITIONS', 'v1/portfolio/positions/all', 5, 'm'),
  route('HOLDINGS', 'v1/getStockView', 5, 'm'),
  route('INDICES', '/getIndexDetails', 12, 'h', 'db'),
  route('SIPMASTER', 'v1/eqsipScripMaster', 12, 'h', 'db'),
  // Everything else is good for one moment: for a screen that asks twice while it opens.
  route('DEFAUTLCACHE', 'DEFAUTLCACHE', 1, 's'),
]
