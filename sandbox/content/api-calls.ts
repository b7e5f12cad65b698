import { share } from '../accounts/practice-clients'
import { toTick } from '../market/instrument'
import { prices } from '../market/prices'

const calls = (
  group: string,
  list: readonly (readonly [name: string, method: string, url: string, body?: object])[],
) => list.map(([name, method, url, body = {}]) => ({ group, name, method, url, body }))

/** A purchase that stays open, so that it can be changed and cancelled. */
function order(quantity: number) {
  const instrument = share('ITC')
  return {
    scrip_info: {
      exchange: instrument.ExchangeSegment,
      scrip_token: instrument.nToken,
      symbol: instrument.sSymbol,
      series: instrument.sSeries,
    },
    transaction_type: 'BUY',
    product_type: 'DELIVERY',
    order_type: 'RL',
    quantity,
    price: toTick(instrument, prices.close(instrument) * 0.93),
    trigger_price: 0,
    disclosed_quantity: 0,
    validity: 'DAY',
    is_amo: false,
    deviceinfo: { UDID: 'api-tester' },
  }
}

/** What the developers' screen of a test build can try. The tester puts the number of the placed order into the next one. */
export const apiCalls = () => [
  ...calls('Market', [
    ['Market status', 'GET', 'nontransactional/1/v1/marketStatus'],
    ['Scrip search', 'GET', 'nontransactional/1/v1/getScripLookUp/RELIANCE/-1/0/25/true'],
  ]),
  ...calls('Orders', [
    ['Order book', 'GET', 'transactional/v1/orders?offset=1&limit=20&orderStatus=-1'],
    ['Positions', 'GET', 'transactional/v1/portfolio/positions/all?intropStatus=0'],
    ['Place Regular Order', 'POST', 'transactional/v1/orders/regular', order(1)],
    ['Modify Regular Order', 'PUT', 'transactional/v1/orders/regular/NSE_EQ/0', order(2)],
    ['Cancel an unknown order', 'DELETE', 'transactional/v1/orders/regular/NSE_EQ/0'],
  ]),
]
