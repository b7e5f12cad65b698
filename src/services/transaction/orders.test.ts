import { d } from '@/core/state'
import { TransactionService as t } from '.'
import { checkCalls, row } from '../testing/check-calls'

const order = { price: 1 } as never
const sent = { price: 1, deviceinfo: d.GetPluginDetails() }
const { deviceinfo } = sent

const lists = [t.getOrderBook, t.getMultilegOrderBook, t.getGTDOrderBook, t.getEQSIPOrderBook]

const calls = [
  row(t.getOrderBook, [1, '20', -1], 'GET transactional/v1/orders?offset=1&limit=20&orderStatus=-1'),
  row(
    t.getMultilegOrderBook,
    [2, 20, 'spread', 1],
    'GET transactional/v1/multilegOrders?offset=2&limit=20&orderType=spread&orderStatus=1',
  ),
  row(t.getGTDOrderBook, [1, 20, 2], 'GET transactional/v1/gtdOrders?offset=1&limit=20&orderStatus=2'),
  row(t.getEQSIPOrderBook, [1, 20, 1], 'GET transactional/v1/eqsipOrders?offset=1&limit=20&orderStatus=1'),
  row(
    t.getGTDOrderSummary,
    [1, 100, 'G/1&2'],
    'GET transactional/v1/gtdOrdersHistory?offset=1&limit=100&gtdOrderId=G/1&2',
  ),
  row(t.getOrderBookfromOrderId, ['A/1&2'], 'GET transactional/v1/orders?offset=1&limit=100&order_id=A/1&2'),
  row(t.getOrderHistory, ['A/1&2'], 'GET transactional/v1/orders/A%2F1%262'),
  row(
    t.getTradeBookFromOrderId,
    ['A 1', []],
    'GET transactional/v1/trades?offset=1&limit=100&order_id=A 1&order_ids=',
  ),
  row(
    t.getTradeBookFromOrderId,
    ['', ['A1', 'B2'], 2],
    'GET transactional/v1/trades?offset=2&limit=100&order_id=&order_ids=A1,B2',
  ),
  row(t.getTradeBook, [], 'GET transactional/v1/trades?offset=1&limit=100'),

  row(t.placeOrder, [order], 'POST transactional/v1/orders/regular', sent),
  row(t.placeCoverOrder, [order], 'POST transactional/v1/orders/cover', sent),
  row(t.placeBracketOrder, [order], 'POST transactional/v1/orders/bracket', sent),
  row(t.placeMultiLegOrder, [order], 'POST transactional/v1/orders/multileg', sent),
  row(t.bulkOrderEntry, [[order]], 'POST transactional/v1/orders/bulkOrders', [order]),

  row(t.modifyOrder, [order, 'NSE_EQ', 'A/1'], 'PUT transactional/v1/orders/regular/NSE_EQ/A%2F1', sent),
  row(t.modifyCoverOrder, [order, 'NSE_FO', 'A1'], 'PUT transactional/v1/orders/cover/NSE_FO/A1', sent),
  row(t.modifyBracketOrder, [order, 'NSE_FO', 'A1'], 'PUT transactional/v1/orders/bracket/NSE_FO/A1', sent),
  row(
    t.modifyOrCancelSpreadOrder,
    [order, '2025-03-01%2009:15:00', 'G1'],
    'PUT transactional/v1/orders/multileg/G1/2025-03-01%2009:15:00',
    sent,
  ),
  row(t.cancelOrder, ['NSE_EQ', 'A&1'], 'DELETE transactional/v1/orders/regular/NSE_EQ/A%261'),
  row(
    t.cancelGTDOrder,
    ['NSE_EQ', 'A1', 'GTD', 5],
    'DELETE transactional/v1/orders/regular/NSE_EQ/A1?validity=GTD&validity_days=5',
  ),
  row(
    t.exitBracketOrder,
    ['NSE_FO', 'A1', '105.50'],
    'DELETE transactional/v1/orders/bracket/NSE_FO/A1?price=105.50',
  ),
  row(t.exitCoverOrder, ['NSE_FO', 'A1', 105.5], 'DELETE transactional/v1/orders/cover/NSE_FO/A1?ltp=105.5'),
  row(t.cancelOrders, [[], 0], 'POST transactional/v1/cancelorders', { orders: [], flag: 0, deviceinfo }),
  row(t.cancelAllMultilegOrders, [[], 0, 'spread'], 'POST transactional/v1/cancelAllMultilegorders', {
    orders: [],
    flag: 0,
    status: 'spread',
    deviceinfo,
  }),

  row(t.getEQSIPSettingDetails, [], 'GET transactional/v1/eqsipSettingDetails'),
  row(t.getEQSIPScripMaster, [], 'GET transactional/v1/eqsipScripMaster'),
  row(t.placeEQSIPOrder, [order], 'POST transactional/v1/orders/eqsip?product_source=ZOLT', sent),
  row(t.getEQSIPOrderDetails, ['S1'], 'GET transactional/v1/eqsipOrderDetails/S1'),
  row(
    t.updateEQSIPOrder,
    ['S1', 'RUNNING', 'M&M', 'BUY', 'VALUE', 500],
    'PUT transactional/v1/orders/eqsip/S1/RUNNING/M%26M/BUY/VALUE/500?product_source=ZOLT&newStatusId=',
  ),
]

checkCalls('TransactionService', t, calls, [...lists, t.getEQSIPOrderDetails])
