import { expect, test, vi } from 'vitest'
import { d } from '@/core/state'
import { http } from '@/platform/http'
import { TransactionService as t } from '.'
import { orderMargin } from '../records/margin'
import { checkCalls, row } from '../testing/check-calls'

const record = { some: 'record' } as never
const deviceinfo = d.GetPluginDetails()
const sent = { some: 'record', deviceinfo }

const calls = [
  row(t.getNetPositionAll, [1], 'GET transactional/v1/portfolio/positions/all?intropStatus=1'),
  row(
    t.positionConversion,
    ['NSE_EQ', 22, 'BUY', 5, ' margin', 'Delivery ', ''],
    'PUT transactional/v1/portfolio/positions',
    {
      exchange: 'NSE_EQ',
      scrip_token: 22,
      transaction_type: 'BUY',
      quantity: 5,
      old_product_type: 'MARGIN',
      new_product_type: 'DELIVERY',
      bo_order_id: '',
      Is_Spread: -1,
      bo_gatewayorderno: -1,
      deviceinfo,
    },
  ),
  row(
    t.getHoldingsDataForWatchList,
    [],
    'GET transactional/1/v1/getStockView/A%26B/R%201/-1/%20/ZOLTAPI/1/HOLDINGS',
  ),
  row(
    t.getHoldingsDataForWatchList,
    ['INE002A01018', 'ALL'],
    'GET transactional/1/v1/getStockView/A%26B/R%201/-1/INE002A01018/ZOLTAPI/1/ALL',
  ),
  row(t.getIntropConfiguration, [], 'GET transactional/v1/getInteropConfiguration'),

  row(t.getProductWiseBalanceInfo, [], 'GET transactional/v1/producteWiseBalance/?mktAllowed=15'),
  row(t.getPeridiocityWiseBalanceInfo, [], 'GET transactional/v1/peridiocityWiseBalance'),
  row(
    t.getPeridiocityWiseBuyingPower,
    [3],
    'GET transactional/v1/peridiocityWiseBalance?periodicity=3&type=BP',
  ),
  row(t.getBalanceDetails, [1, 2, 3], 'GET transactional/v1/getBalanceDetails/1/2/3'),
  row(t.getPurchasePower, [], 'GET transactional/v1/getPurchasePower'),
  row(t.mappedProduct, ['P1'], 'GET transactional/v1/fundTransferMappedProduct/P1'),
  row(t.transferFunds, ['P1', 'P2', '10.00'], 'POST transactional/v1/fundsTransfer', {
    moveFromProductID: 'P1',
    moveToProductID: 'P2',
    transferAmount: '10.00',
    deviceinfo,
  }),
  row(t.withdrawFunds, [record], 'POST transactional/v1/fundsWithdrawal', sent),
  row(t.cancelWithdraw, [record], 'POST transactional/v1/fundsWithdrawalCancellation', record),
  row(t.recentTransaction, [record], 'POST transactional/v1/fundsReport', record),

  row(t.getBankListForselectedProduct, ['P1', ''], 'GET transactional/v1/getBanksForSelectedProduct/P1/'),
  row(t.getMappedBankList, ['P1', 'B1'], 'GET transactional/v1/getMappedBanksList/P1/B1'),
  row(t.getUPIList, [], 'GET transactional/v1/getUPIDetails'),
  row(t.getGatewayList, ['P1'], 'GET transactional/v1/getGatewayDetails/P1'),
  row(t.getBankAccList, [], 'GET transactional/v2/getBankAccList'),
  row(t.getDefaultBankDetails, ['P1'], 'GET transactional/v1/getDefaultBankDetails/P1'),
  row(t.getAllBankList, [], 'GET transactional/v1/banklist'),
  row(t.getBrokerCode, ['B1'], 'GET transactional/v1/getBrokerCode/B1'),
  row(t.validateUPIID, [record], 'POST transactional/v1/validateUPI', record),

  row(t.getOrderMarginInfo, [record], 'POST transactional/v1/getOrderMarginInfo', record),
  row(t.getBrokerageAndChargesDetails, [record], 'POST transactional/v1/brokerage-and-charges', record),

  row(
    t.getEDISSummaryDetails,
    [5, 1, 22, 'CDSL', 1, ''],
    'GET transactional/v1/getEDISSummary/7/5/1/22/CDSL/1',
  ),
  row(
    t.getEDISSummaryDetails,
    [5, 1, 22, 'CDSL', 1, 'MF'],
    'GET transactional/v1/getEDISSummary/7/5/1/22/CDSL/1/MF',
  ),
  row(
    t.getEDISMultiScripSummaryDetails,
    [record],
    'POST transactional/v1/getEDISMultiScripSummaryDetails',
    record,
  ),
  row(
    t.getEDISRevokeSummary,
    ['EQ Combined', 22, ''],
    'GET transactional/v1/edis/summary?mktSegID=EQ Combined&token=22&productType=',
  ),
  row(t.insertEDISResponse, [record], 'POST transactional/v1/insertEDISResp', record),
  row(t.updateEDISRefNo, ['A/1', 'R1'], 'GET transactional/1/v1/updateEDISRefNo/A%2F1/R1'),
  row(t.getEDISResponse, ['R/1'], 'GET transactional/v1/getEDISResponse/R%2F1'),
  row(t.getDPDetails, [], 'GET transactional/v1/getDPDetailsEDIS/'),
  row(t.updateEDISDPHolding, [record], 'POST transactional/v1/setEDISHolding', record),

  row(t.createOrdercart, [record], 'POST transactional/v1/ordercart', record),
  row(t.updateOrdercart, [record], 'PUT transactional/v1/ordercart', record),
  row(t.getAllOrdercarts, [], 'GET transactional/v1/ordercart'),
  row(t.getOrdercartDetails, [4], 'GET transactional/v1/ordercart/4'),
  row(t.deleteOrdercart, [4], 'DELETE transactional/v1/ordercart/4'),
  row(t.placeCartOrders, [record], 'POST transactional/v1/ordercart/placecartorders', record),
]

checkCalls('TransactionService', t, calls, [t.getNetPositionAll, t.getHoldingsDataForWatchList])

test('a margin that is known already is not asked for', async () => {
  const request = vi.spyOn(http, 'request').mockReset()
  const known = { data: orderMargin({ status: '200' }) }
  expect(await t.getOrderMarginInfo(record, known)).toBe(known)
  expect(request).not.toHaveBeenCalled()
})
