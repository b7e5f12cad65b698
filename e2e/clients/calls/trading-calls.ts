import { g } from '@/core/state'
import { TransactionService as t, type EQSIPRequest, type IPOBidRequest, type ScripInfo } from '@/services'
import { clients } from '../../../sandbox/accounts/client'
import { share } from '../../../sandbox/accounts/practice-clients'
import {
  bracket,
  draft,
  nifty,
  part,
  reliance,
  resting,
  scripInfo,
  spread,
  spreadContract,
} from '../order-drafts'
import type { Calls } from './calls'

// Each entry creates what its call needs, such as an order to change or a cart to delete.

const nse = 'NSE_EQ'
const idOf = async (placed: ReturnType<typeof t.placeOrder>) => (await placed).data!.orderId
const waiting = () => idOf(t.placeOrder(resting()))
const waitingBracket = () => idOf(t.placeBracketOrder(bracket(part(reliance(), 0.96))))
const waitingCover = () => idOf(t.placeCoverOrder(bracket(part(reliance(), 0.96))))
const waitingSpread = async () => {
  await t.placeMultiLegOrder(spread())
  return (await t.getMultilegOrderBook(1, 1, 'spread', 1, 'true')).data![0]!
}

const sip = (): EQSIPRequest => ({
  scrip_info: scripInfo(reliance()),
  frequency_details: {
    frequency_type: 'MONTHLY',
    frequency_days: '',
    frequency_start_date: '05-01-2050',
    frequency_specific_date: 5,
    frequency_monthly_option: 'DATE',
    no_of_installments: 12,
  },
  company_name: '',
  ltp: 0,
  cap_price: 0,
  invested_by: 'QUANTITY',
  quantity_or_value: 1,
  transaction_type: 'BUY',
  status: 'PENDING',
  basket_name: '',
  sip_id: '',
})
const firstSip = async () => (await t.getEQSIPOrderBook(1, 1, -1)).data![0]!

const cart = (ordercartName: string, orders: ScripInfo[] = []) => ({
  ordercartName,
  orders: JSON.stringify(orders),
  version: '1',
  createdBy: 'ZOLT01',
  modifiedBy: 'ZOLT01',
  executedNoTime: 0,
})
const firstCart = async () => (await t.getAllOrdercarts()).data![0]!

const withdrawal = {
  amount: '100.00',
  productId: '1',
  bankId: 'B1',
  accNo: '50100012345678',
  productName: 'Trading',
  appWithdrawKey: '',
  sRef: 'REF1',
}
const [from, to] = ['01-Jan-2000', '31-Dec-2050']
const report = { FromDate: from, ToDate: to, Status: 2, bankId: '', fund_type: '' } as const

const issue = async () => (await t.getIPOList()).data!.CurrentIPOList[0]!
export const bid = async (): Promise<IPOBidRequest> => {
  const { IPOCode, MaxPrice, MinOrderQty } = await issue()
  const { id, account } = clients.find(g.User.userId)!.depository
  return {
    UserID: 'ZOLT01',
    GroupID: 'RETAIL',
    UCCClientID: '',
    UCCGroupID: '',
    BidMode: 'N',
    IPOCode,
    Series: '',
    AppCategoryCode: 'RETAIL',
    DPId: id,
    BeneficiaryId: account,
    PaymentMode: 'UPI',
    UpiId: 'asha@practice',
    BankId: '',
    BankAccountNo: '',
    TransactionNo: '',
    ReferenceNo: '',
    Bids: [
      { ActivityType: 'N', Cutoff: false, Price: Number(MaxPrice), Qty: Number(MinOrderQty), BidNo: '' },
    ],
  }
}

const page = { pageNo: 1, noOfRecordPerPage: 5 }
const scheme = async () => (await t.getSchemeMaster({ pageNo: 1, pageSize: 1 })).data![0]!
const buyFund = async () => {
  const { scheme_code, minimum_purchase_amount } = await scheme()
  const order = { OrderType: 'P', TransactionType: 'NEW', SchemeCode: scheme_code, TransactionMode: 'D' }
  return t.placeMFOrderEntry({ ...order, Amount: minimum_purchase_amount }, 'lumpsum')
}
const mandate = { MandateType: 'E', Amount: '5000', BankId: 'B1', BankAccountNo: '50100012345678' }
const ownFunds = async () => (await t.getMFProfileList()).data!.UserDefinedProfiles[0]!

const legs = () => [
  {
    LegNo: 1,
    BuyOrSell: 1 as const,
    MarketSegmentId: 1,
    Token: reliance().nToken,
    Quantity: 5,
    Price: 0,
    MktFlag: 1 as const,
    OldPrice: 0,
    OldQuantity: 0,
    ProductType: 'D',
    LegIndicator: 0 as const,
    UserID: 'ZOLT01',
  },
]

export const trading: Calls<typeof t> = {
  placeOrder: () => t.placeOrder(draft()),
  placeCoverOrder: () => t.placeCoverOrder(bracket()),
  placeBracketOrder: () => t.placeBracketOrder(bracket()),
  placeMultiLegOrder: () => t.placeMultiLegOrder(spread()),
  bulkOrderEntry: () => t.bulkOrderEntry([draft(), resting()]),
  modifyOrder: async () => t.modifyOrder(resting({ quantity: 3 }), nse, await waiting()),
  modifyCoverOrder: async () =>
    t.modifyCoverOrder(bracket(part(reliance(), 0.97)), nse, await waitingCover()),
  modifyBracketOrder: async () =>
    t.modifyBracketOrder(bracket(part(reliance(), 0.97)), nse, await waitingBracket()),
  async modifyOrCancelSpreadOrder() {
    const { gateway_order_no, ordertime } = await waitingSpread()
    return t.modifyOrCancelSpreadOrder({ status: 'CANCEL' }, encodeURIComponent(ordertime), gateway_order_no)
  },
  cancelOrder: async () => t.cancelOrder(nse, await waiting()),
  async cancelGTDOrder() {
    const id = await idOf(t.placeOrder(resting({ validity: 'GTD', validity_days: 5 })))
    return t.cancelGTDOrder(nse, id, 'GTD', 5)
  },
  exitBracketOrder: async () => t.exitBracketOrder(nse, await idOf(t.placeBracketOrder(bracket())), 0),
  exitCoverOrder: async () => t.exitCoverOrder(nse, await idOf(t.placeCoverOrder(bracket())), 0),
  cancelOrders: async () => t.cancelOrders([{ exchange: nse, order_id: await waiting() }], 1),
  cancelAllMultilegOrders: async () => t.cancelAllMultilegOrders([await waitingSpread()], 1, 'spread'),

  getOrderBook: () => t.getOrderBook(1, 100, -1),
  async getMultilegOrderBook() {
    await waitingSpread()
    return t.getMultilegOrderBook(1, 20, 'spread', -1)
  },
  getGTDOrderBook: () => t.getGTDOrderBook(1, 20, -1),
  getEQSIPOrderBook: () => t.getEQSIPOrderBook(1, 20, -1),
  async getGTDOrderSummary() {
    const [order] = (await t.getGTDOrderBook(1, 1, -1)).data!
    return t.getGTDOrderSummary(1, 20, order!.gateway_order_id)
  },
  getOrderBookfromOrderId: async () => t.getOrderBookfromOrderId(await waiting()),
  getOrderHistory: async () => t.getOrderHistory(await waiting()),
  getTradeBook: () => t.getTradeBook(),
  getTradeBookFromOrderId: async () => t.getTradeBookFromOrderId(await idOf(t.placeOrder(draft()))),

  getEQSIPSettingDetails: () => t.getEQSIPSettingDetails(),
  getEQSIPScripMaster: () => t.getEQSIPScripMaster(),
  placeEQSIPOrder: () => t.placeEQSIPOrder(sip()),
  getEQSIPOrderDetails: async () => t.getEQSIPOrderDetails((await firstSip()).sip_id),
  async updateEQSIPOrder() {
    const { sip_id, symbol, transaction_type, investment_type, invested_qty_or_val } = await firstSip()
    const own = [symbol, transaction_type!, investment_type!, invested_qty_or_val!] as const
    return t.updateEQSIPOrder(sip_id, 'RUNNING', ...own, 'STOPPED')
  },

  getNetPositionAll: () => t.getNetPositionAll(0),
  async positionConversion() {
    await t.placeOrder(draft({ product_type: 'INTRADAY' }))
    return t.positionConversion(nse, reliance().nToken, 'BUY', 5, 'INTRADAY', 'DELIVERY', '')
  },
  getHoldingsDataForWatchList: () => t.getHoldingsDataForWatchList(reliance().sISINCode, 'ALL'),
  getIntropConfiguration: () => t.getIntropConfiguration(),

  getProductWiseBalanceInfo: () => t.getProductWiseBalanceInfo(),
  getPeridiocityWiseBalanceInfo: () => t.getPeridiocityWiseBalanceInfo(),
  getPeridiocityWiseBuyingPower: () => t.getPeridiocityWiseBuyingPower(1),
  getBalanceDetails: () => t.getBalanceDetails(1, 1, 1),
  getPurchasePower: () => t.getPurchasePower(),
  addFunds: () =>
    t.addFunds({
      amount: '500.00',
      productId: '1',
      bankId: '',
      accNo: '',
      mode: 'UP',
      route: 'PRACTICEPG',
      upiId: 'asha@practice',
    }),
  mappedProduct: () => t.mappedProduct('1'),
  transferFunds: () => t.transferFunds('1', '2', '10.00'),
  withdrawFunds: () => t.withdrawFunds({ ...withdrawal }),
  async cancelWithdraw() {
    await t.withdrawFunds({ ...withdrawal })
    const [{ nTxnRefNo: TxnRefNo } = { nTxnRefNo: '' }] = (await t.recentTransaction(report)).data!
    return t.cancelWithdraw({ productId: '1', amount: '100.00', TxnRefNo })
  },
  async recentTransaction() {
    await t.withdrawFunds({ ...withdrawal })
    return t.recentTransaction(report)
  },

  getBankListForselectedProduct: () => t.getBankListForselectedProduct('1', 'UPI'),
  getMappedBankList: () => t.getMappedBankList('1', 'B1'),
  getUPIList: () => t.getUPIList(),
  getGatewayList: () => t.getGatewayList('1'),
  getBankAccList: () => t.getBankAccList(),
  getDefaultBankDetails: () => t.getDefaultBankDetails('1'),
  getAllBankList: () => t.getAllBankList(),
  getBrokerCode: () => t.getBrokerCode('B1'),
  validateUPIID: () => t.validateUPIID({ upiId: 'asha@practice' }),

  getScripForSecondLeg: () =>
    t.getScripForSecondLeg({
      mktSegid: nifty().nMarketSegmentId,
      symbol: 'NIFTY',
      instrument: 'FUTIDX',
      strikeprice: 0,
      optiontype: '',
      expiryDate: new Date(`${nifty().nExpiryDate1} UTC`)
        .toISOString()
        .slice(0, 10)
        .replace(/^(\d+)-0/, '$1-'),
    }),
  getScripFromSpreadSymbol: () =>
    t.getScripFromSpreadSymbol({
      mktSegid: spreadContract().nMarketSegmentId,
      symbol: 'NIFTY',
      token: spreadContract().nToken,
    }),

  getOrderMarginInfo: () =>
    t.getOrderMarginInfo({
      UserID: 'ZOLT01',
      GroupID: 'RETAIL',
      UserCode: '1001',
      GroupCode: '1',
      UCCClientID: '',
      UCCGroupID: '',
      NoOfLegs: 1,
      Mode: 'N',
      TemplateId: 'TOLV',
      FETraceId: 'ZOLT01_1',
      LegDetails: legs(),
    }),
  getBrokerageAndChargesDetails: () => t.getBrokerageAndChargesDetails({ brokerage: 0, legDetails: [] }),

  getEDISSummaryDetails: () => t.getEDISSummaryDetails(0, -1, -1, 'CDSL', -1, ''),
  getEDISMultiScripSummaryDetails: () =>
    t.getEDISMultiScripSummaryDetails({
      userCode: g.User.userCode,
      scripDetails: [
        {
          sellQty: 5,
          mktSegID: 1,
          token: share('TITAN').nToken,
          depository: 'CDSL',
          summaryMktSegId: 1,
          productType: '',
        },
      ],
    }),
  getEDISRevokeSummary: () => t.getEDISRevokeSummary('NSE', reliance().nToken, ''),
  insertEDISResponse: () =>
    t.insertEDISResponse({
      sUserCode: '1001',
      sRequestType: ' Order Entry',
      eDISReqId: '1',
      sISINCode: '',
      sDPId: '',
      sDepository: 'CDSL',
      sMktsegId: 1,
      sToken: 1,
      nTotalAvailableQty: 1,
      nApprovedFreeQty: 1,
      nOrderQty: 1,
      nClientOrderNo: 1,
      sProductCode: 'ZOLT',
      sProductType: 'D',
    }),
  updateEDISRefNo: () => t.updateEDISRefNo('1', '1'),
  getEDISResponse: () => t.getEDISResponse('1'),
  getDPDetails: () => t.getDPDetails(),
  updateEDISDPHolding: () => t.updateEDISDPHolding({}),

  createOrdercart: () => t.createOrdercart(cart('NEW')),
  async updateOrdercart() {
    const { ordercartId, orders } = await firstCart()
    return t.updateOrdercart({ ...cart('RENAMED'), ordercartId, orders: JSON.stringify(orders) })
  },
  getAllOrdercarts: () => t.getAllOrdercarts(),
  getOrdercartDetails: async () => t.getOrdercartDetails((await firstCart()).ordercartId),
  async deleteOrdercart() {
    const [made] = (await t.createOrdercart(cart('SHORT-LIVED'))).data!
    return t.deleteOrdercart(made!.ordercartId)
  },
  placeCartOrders: async () => t.placeCartOrders({ ...(await firstCart()), orders: [draft()] }),

  getIPOList: () => t.getIPOList(),
  getIPODetails: async () => t.getIPODetails((await issue()).IPOCode),
  getIPOOrderBook: () => t.getIPOOrderBook(''),
  placeIPOOrder: async () => t.placeIPOOrder(await bid()),
  async cancelBid() {
    await t.placeIPOOrder(await bid())
    return t.cancelBid((await t.getIPOOrderBook('')).data!.data[0]!.transactionNo)
  },
  getNFOWatchList: () => t.getNFOWatchList(3),

  getSchemeMaster: () => t.getSchemeMaster({ schemeName: 'Nifty', pageNo: 1, pageSize: 5 }),
  getSIPSchemeInfo: async () => t.getSIPSchemeInfo((await scheme()).scheme_code),
  getEUINMaster: () => t.getEUINMaster(),
  getFOLIOMaster: () => t.getFOLIOMaster(),
  placeMFOrderEntry: buyFund,
  async getExchangePgUrl() {
    const { gatewayOrderNo: GatewayOrderNumber } = (await buyFund()).data!
    return t.getExchangePgUrl({ ClientRefNo: 0, GatewayOrderNumber })
  },
  async cancelMFOrder() {
    const { gatewayOrderNo: GatewayOrderNumber } = (await buyFund()).data!
    return t.cancelMFOrder({ GatewayOrderNumber }, 'P')
  },
  async getMFCurrentdayAndHistoric() {
    await buyFund()
    return t.getMFCurrentdayAndHistoric({ OBType: 'C', ...page })
  },
  getSystematicOrder: () => t.getSystematicOrder({ orderBookType: 'C', ...page }),
  async getSystematicOrderDetail() {
    const [plan] = (await t.getSystematicOrder({ orderBookType: 'C', ...page })).data!
    return t.getSystematicOrderDetail({ SIPRegNo: plan!.sip_registration_number, ...page })
  },
  getSchemeHolding: () => t.getSchemeHolding(),
  getPortfolioSummary: () => t.getPortfolioSummary(),

  getMFMandateReport: () => t.getMFMandateReport({ mandateStatus: 0, mandateType: 0 }),
  getMFMandateTypeConfig: () => t.getMFMandateTypeConfig(),
  registerMandate: () => t.registerMandate(mandate),
  async getInputMandate() {
    const [first] = (await t.getMFMandateReport({ mandateStatus: 0, mandateType: 0 })).data!
    return t.getInputMandate(first!.mandate_id)
  },
  getMFProfileList: () => t.getMFProfileList(),
  getUserProfileDetails: async () => t.getUserProfileDetails((await ownFunds()).profile_id),
  deleteMFProfile: async () => t.deleteMFProfile((await ownFunds()).profile_id),
}
