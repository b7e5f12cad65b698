const calls = (
  group: string,
  list: readonly (readonly [name: string, method: string, url: string, body?: object])[],
) => list.map(([name, method, url, body = {}]) => ({ group, name, method, url, body }))

/** What the developers' screen of a test build can try. */
export const apiCalls = [
  ...calls('Market', [
    ['Market status', 'GET', 'nontransactional/1/v1/marketStatus'],
    ['Scrip search', 'GET', 'nontransactional/1/v1/getScripLookUp/RELIANCE/-1/0/25/true'],
  ]),
  ...calls('Orders', [
    ['Order book', 'GET', 'transactional/1/v1/orders?offset=1&limit=20&orderStatus=-1'],
    ['Positions', 'GET', 'transactional/1/v1/portfolio/positions/all?intropStatus=0'],
  ]),
]
