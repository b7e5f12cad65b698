import type { WatchlistProfile } from '@/core/records'
import { d, g } from '@/core/state'
import {
  AlertEngineService as a,
  CDSServicesProvider as cds,
  nonTransactionService as n,
  RestApiService as r,
  rowsOf,
  TransactionService as t,
  WatchlistService as w,
  type AlertRequest,
  type CDSResponse,
} from '@/services'
import { clsAPIParser } from '@/services/authentication'
import * as forgotten from '@/services/authentication/recovery'
import { feedKeyOf } from '@/services/scrips'
import { clients } from '../../../sandbox/accounts/client'
import { newWebLogin } from '../../../sandbox/accounts/visitors'
import { instruments } from '../../../sandbox/market/instruments'
import { at, marginPlusScrip, nifty, reliance } from '../order-drafts'
import type { Calls } from './calls'

const client = { user_id: 'ZOLT01' }
const otp = '123456'
/** The first bytes of a picture. */
const jpeg = new Uint8Array([0xff, 0xd8, 0xff, 0xe0, 0, 16, 0x4a, 0x46, 0x49, 0x46, 0, 1])

/** A one-time password counts once, so each call that takes one has to ask for it. */
const withOtp = async <Reply>(call: () => Promise<Reply>) => {
  await r.getForgotMpinOtpResponse(client)
  return call()
}
const proven = () =>
  withOtp(() => r.getForgotPasswordResponse({ ...client, otp })) as Promise<{ data: string }>

const login = { ...client, login_type: 'PASSWORD', password: 'Practice@1', UDID: d.DeviceUDID } as const

export const authentication: Calls<typeof r> = {
  getLoginResponse: () => r.getLoginResponse({ ...login, second_auth_type: 'REGISTER' }),
  getSSOLoginResponse: () => r.getSSOLoginResponse({ ...client, token: 'practice-host' }),
  getForcedLoginResponse: () => r.getForcedLoginResponse(clsAPIParser.getLoginRequest({ ...login })),
  getUserBalanceResponse: () => r.getUserBalanceResponse(),
  getProfileResponse: () => r.getProfileResponse(),
  getUserDetailsResponse: () => r.getUserDetailsResponse(client.user_id),
  getRegistrationResponse: () =>
    r.getRegistrationResponse({
      user_name: 'New',
      mobile_number: '9000000001',
      state: 'Goa',
      city: 'Panaji',
      email_id: 'n@p.example',
    }),
  async getOtpResponse() {
    g.User.registerresponse = await r.getLoginResponse({ ...login, second_auth_type: 'REGISTER' })
    return r.getOtpResponse({})
  },
  getForgotMpinOtpResponse: () => r.getForgotMpinOtpResponse(client),
  getForgotPasswordOtpResponse: () => r.getForgotPasswordOtpResponse(client),
  getForgotPasswordResponse: proven,
  getForgotMpinResponse: async () =>
    r.getForgotMpinResponse({ ...client, otp: (await proven()).data, mpin: '4321', mobile_udid: '' }),
  getChangeMPINResponse: () => r.getChangeMPINResponse({ ...client, old_mpin: '4321', new_mpin: '5678' }),
  getChangePasswordResponse: () =>
    r.getChangePasswordResponse({ ...client, old_password: 'Practice@1', new_password: 'Practice@2' }),
  verifyDetailsforOTPResponse: () => r.verifyDetailsforOTPResponse({ ...client, mobile: '9820012310' }),
  getQRValidateResponse: () => r.getQRValidateResponse({ qrCodeToken: newWebLogin() }),
  getfingerprintEnableResponse: () =>
    withOtp(() => r.getfingerprintEnableResponse({ userId: 'ZOLT01', OTP: otp, mobileNo: '', reqType: 'F' })),
  getLogoutResponse: () => r.getLogoutResponse(),
}

/** Another client's password is reset, because the calls above log in with this one's. */
const forgetful = 'ZOLT02'

export const recovery: Calls<typeof forgotten> = {
  verifyRecoveryOtp: () => proveOwner(),
  resetPassword: async () =>
    forgotten.resetPassword({
      user_id: forgetful,
      new_password: 'Practice@2',
      otp: (await proveOwner()).data!,
      mobileNo: '',
    }),
  registerTotp: async () => forgotten.registerTotp(client.user_id, (await proven()).data),
  verifyTotp: () => forgotten.verifyTotp(otp),
  deleteTotp: () => forgotten.deleteTotp(),
  setFingerprintLogin: async () =>
    forgotten.setFingerprintLogin({
      groupId: '',
      userId: client.user_id,
      udid: 'phone',
      otp: (await proven()).data,
    }),
  getUsersByPan: () => withoutSession(() => forgotten.getUsersByPan(clients.find(client.user_id)!.pan)),
}

/** Whoever has forgotten the user id is not logged in: such a request carries the API key instead of a token. */
async function withoutSession<Reply>(call: () => Promise<Reply>) {
  const { sessionId } = g.User
  g.User.sessionId = ''
  try {
    return await call()
  } finally {
    g.User.sessionId = sessionId
  }
}

async function proveOwner() {
  const { mobile } = clients.find(forgetful)!
  const { data } = await r.verifyDetailsforOTPResponse({ user_id: forgetful, mobile })
  const sent = { user_id: forgetful, otp, mobileNo: mobile, request_id: data!.request_id! }
  return forgotten.verifyRecoveryOtp(sent)
}

const alert = (): AlertRequest => {
  const scrip = { marketsegment: reliance().nMarketSegmentId, token: reliance().nToken }
  return {
    condition: [
      {
        operand1: { ...scrip, field: 'LASTTRADEDPRICE' },
        operator: '>',
        operand2: { ...scrip, field: 'USE_VALUE', value: 900_000 },
      },
    ],
    data: {
      remarks: 'Far up',
      userid: 'ZOLT01',
      tenantid: '1',
      symbol: 'RELIANCE',
      alertType: 'PRICE',
      category: 'EQ',
    },
    expiration: 'GTC',
    createDate: new Date(),
  }
}
const alerts = async () => (await a.getScripAlerts()).data!

export const priceAlerts: Calls<typeof a> = {
  getScripAlerts: () => a.getScripAlerts(),
  setScripAlert: () => a.setScripAlert(alert()),
  updateScripAlert: async () =>
    a.updateScripAlert({ ...alert(), serverAlertId: (await alerts())[0]!.serverAlertId }),
  deleteAlert: async () => a.deleteAlert((await alerts())[0]!.serverAlertId!),
  deleteAllAlert: async () => a.deleteAllAlert({ data: await alerts() }),
}

export const referenceData: Calls<typeof n> = {
  getLTPPriceBandMaster: () => n.getLTPPriceBandMaster(),
  getAddendumAndNotices: () => n.getAddendumAndNotices('PASSWORD'),
  updateAddendumAndNotice: async () => {
    const [notice] = (await n.getAddendumAndNotices('PASSWORD')).data!
    return n.updateAddendumAndNotice(notice!.notice_id, 'ACCEPT')
  },
  getExchangeLinks: () => n.getExchangeLinks(),
  getBranchDetails: () => n.getBranchDetails(),
  uploadProfilePicture: () => n.uploadProfilePicture(new Blob([jpeg]), '1.jpeg'),
  getAddendumAndNoticesSummary: () => n.getAddendumAndNoticesSummary(),
  getBannedScripStatus: () =>
    n.getBannedScripStatus({ scrip_info: [{ mktSegmentId: 1, token: reliance().nToken }] }),
  generateTPIN: () => n.generateTPIN({ boid: '1', pan: g.User.PAN, dpid: '1', dp_type: 'CDSL' }),
  getOFSScrips: () => n.getOFSScrips(),
  getBanOfScrip: () => n.getBanOfScrip(nifty().nSegmentId, nifty().nToken),
  getGSMGradeCategory: () => n.getGSMGradeCategory(1, reliance().nToken),
  setCautionaryMsgDetails: () =>
    n.setCautionaryMsgDetails({
      uID: 'ZOLT01',
      gID: 'RETAIL',
      productName: 'ZOLT',
      type: 1,
      mktSegId: 'NSE_EQ',
      tkn: reliance().nToken,
      msg: 1,
      deviceinfo: d.GetPluginDetails(),
    }),
  marketStatus: () => n.marketStatus(),
  getMarginPlusParams: () =>
    n.getMarginPlusParams({
      ...marginPlusScrip(reliance()),
      series: 'EQ',
      optionType: '-',
      moneyMode: '-',
      productCode: 'B',
    }),
  getMarginPlusParamsForOptions: () =>
    n.getMarginPlusParamsForOptions(
      marginPlusScrip(instruments.bySymbol('NIFTY').find((row) => row.sOptionType === 'CE')!),
    ),
  getSecurityInfo: () =>
    n.getSecurityInfo({
      mktSegmentId: reliance().nMarketSegmentId,
      token: reliance().nToken,
      siTemplateId: 1,
    }),
  getChartData: () => n.getChartData(feedKeyOf(reliance())),
  getHistoricChartData: () => n.getHistoricChartData(feedKeyOf(reliance()), 5),
  getContractInfo: () =>
    n.getContractInfo({
      mktSegmentId: nifty().nMarketSegmentId,
      token: nifty().nToken,
      symbol: 'NIFTY',
      instName: 'FUTIDX',
      strkPrice: '-1',
      optType: '',
      expDate: nifty().nExpiryDate,
      siTemplateId: 1,
    }),
  getSegmentVersionDetails: () => n.getSegmentVersionDetails(),
  FNOPulseData: () => n.FNOPulseData('RELIANCE'),
  visTrelData: () => n.visTrelData(1, 'All'),
  PutCallMasterData: () => n.PutCallMasterData(nifty().nMarketSegmentId, 'NIFTY'),
  OIDataForScrip: () => n.OIDataForScrip(nifty().nMarketSegmentId, nifty().nToken, 1),
  getSpanMargin: () => n.getSpanMargin(nifty().nMarketSegmentId, nifty().nToken),
  getAppZoltScannerDetails: () => n.getAppZoltScannerDetails(),
  getIndexSectorList: () => n.getIndexSectorList(),
  getAnalyticsData: () =>
    n.getAnalyticsData({ segment: 1, index: 'NIFTY 50', scan: 'SCAN_1', instrument: '-', expiry: '-' }),
}

let lastList: WatchlistProfile | undefined
/** Once it is deleted, it is the one that was there. */
const ownList = () => {
  const lists = [...g.User.watchlistProfile.values()]
  return (lastList = lists.find(({ sUserId }) => sUserId === g.User.APPSyncID) ?? lastList)!
}
const entryOf = ({ id, sWatchListName, bIsPrivate, bIsDefault, sUserId, sTenantId } = ownList()) => ({
  nWatchListId: id,
  sWatchListName,
  bIsPrivate,
  bIsDefault,
  sCreatedBy: sUserId,
  nTenantId: sTenantId,
})
const listed = () => ownList().scrips.map((scrip) => ({ ...scrip, nWatchListId: ownList().id }))
const newFunds = () =>
  w.createMFProfile({
    profile_id: '-1',
    profile_name: 'NEW',
    default_type: 'Y',
    update_type: 'A',
    scheme_list: [{ exchange_code: 3, scheme_code: 'DECCAN-101G' }],
  })
const fundList = async () => (await newFunds()).data!.ProfileDetail[0]!.nProfileId

export const watchlists: Calls<typeof w> = {
  getWatchlistProfile: () => w.getWatchlistProfile(),
  getGlobalWatchlistProfile: () => w.getGlobalWatchlistProfile(),
  getWatchlistByWatchlistId: () => w.getWatchlistByWatchlistId(ownList().id),
  getNewWatchlistId: () => w.getNewWatchlistId(),
  getWatchlistProfileScrip: () => w.getWatchlistProfileScrip(ownList().id),
  getScripFromLookup: () => w.getScripFromLookup('RELIANCE'),
  addNewWatchlist: () => w.addNewWatchlist({}),
  addWatchlistScrip: () =>
    w.addWatchlistScrip(entryOf(), [
      { nMarketSegmentId: 8, nToken: '500001', nSequenceNo: 1, sSettings: null },
    ]),
  deleteWatchlistScrip: () => w.deleteWatchlistScrip(listed().slice(0, 1)),
  reorderWatchListScrip: () => w.reorderWatchListScrip(ownList().id, listed().reverse()),
  updatProfileName: () => w.updatProfileName({ ...entryOf(), sWatchListName: 'RENAMED' }),
  updateDefaultProfile: () => w.updateDefaultProfile({ nWatchListId: ownList().id }),
  deleteWatchlist: () => w.deleteWatchlist(entryOf()),
  getWatchlistAllProfileScrips: () => w.getWatchlistAllProfileScrips(),
  updateWatchlistScrip: () => w.updateWatchlistScrip(),
  deleteAllWatchlist: () => w.deleteAllWatchlist(),
  getMFProfileWatchlist: () => w.getMFProfileWatchlist(),
  getMFUserProfileDetails: async () => w.getMFUserProfileDetails(await fundList()),
  createMFProfile: newFunds,
  deleteMFProfile: async () => w.deleteMFProfile(await fundList()),
}

const [from, to] = ['01-Jan-2015', '31-Dec-2040']
const share = () => `/${at(reliance())}`
const known = new Map<string, string>()
/** Not every company has split its shares: the first one that has. `what` names it for the next time. */
async function anyShare<Reply extends CDSResponse<unknown[]>>(
  what: string,
  ask: (tail: string) => Promise<Reply>,
) {
  if (known.has(what)) return ask(known.get(what)!)
  const shares = instruments.all.filter(
    ({ ExchangeSegment, sSeries }) => ExchangeSegment === 'NSE_EQ' && sSeries,
  )
  for (const one of shares) {
    const reply = await ask(`/${at(one)}`)
    if (!rowsOf(reply).length) continue
    known.set(what, `/${at(one)}`)
    return reply
  }
  throw new Error('No company has any.')
}
const fund = async () =>
  `?mfschemecode=${(await t.getSchemeMaster({ pageNo: 1, pageSize: 1 })).data![0]!.text_scheme_code}`
const sector = async () => (await cds.getSectorList('-/-/')).ResponseObject.resultset[0]!.SectorCode
const quote = { mkt: 'NSE_EQ', token: 26000, indexName: 'NIFTY 50' }

export const corporateData: Calls<typeof cds> = {
  getCompanyBackground: () => cds.getCompanyBackground(share()),
  getCompanySector: () => cds.getCompanySector(share()),
  getCompanyExchange: () => cds.getCompanyExchange(share()),
  getBoardofDirectors: () => cds.getBoardofDirectors(share()),
  getComapnyHistory: () => cds.getComapnyHistory(share()),
  getCompanyListingInfo: () => cds.getCompanyListingInfo(share()),
  getCompanyResult: () => cds.getCompanyResult(`${share()}/S/Q`),
  getCompanyBalanceSheet: () => cds.getCompanyBalanceSheet(`${share()}/S`),
  getCompanyProfitLoss: () => cds.getCompanyProfitLoss(`${share()}/S`),
  getCompanyFinancialRatio: () => cds.getCompanyFinancialRatio(`${share()}/S`),
  getCompanyShareHoldingPattern: () => cds.getCompanyShareHoldingPattern(share()),
  getCompanyMFHolding: () => cds.getCompanyMFHolding(`${share()}/-/-`),
  GetMovingAvg: () => cds.GetMovingAvg(share(), 'NSE_EQ'),
  getHealthTotalScore: () => cds.getHealthTotalScore(share()),
  getVolumeVsDeliveryData: () => cds.getVolumeVsDeliveryData(share()),
  getQuarterlyTrend: () => cds.getQuarterlyTrend(`${share()}/QuarterlyTrend-Revenue`),
  getChangeCompanyName: () => cds.getChangeCompanyName(),
  getCompanyName: () => cds.getCompanyName({}),

  getAGMEGM: () => cds.getAGMEGM(`/AGM/${from}/${to}${share()}/1/10`),
  getBoardMeetings: () => cds.getBoardMeetings(`${share()}/${from}/${to}/1/100`),
  getSplits: () => anyShare('splits', (one) => cds.getSplits(`${one}/${from}/${to}/100`)),
  getDivident: () => cds.getDivident(`${share()}/${from}/${to}/100`),
  getBonusData: () => anyShare('bonuses', (one) => cds.getBonusData(`${one}/${from}/${to}/100`)),
  GetBookClosure: () => cds.GetBookClosure(share()),
  getRightsData: () => anyShare('rights', cds.getRightsData),
  getBuyBackData: () => anyShare('buy-backs', cds.getBuyBackData),
  GetBookClosureData: () => cds.GetBookClosureData('/-/-'),
  getForthComingResult: () => cds.getForthComingResult('/-/-'),
  getBookCloserDetails: () => cds.getBookCloserDetails({}),
  getCorporateAction: () => cds.getCorporateAction({}),
  getEventData: () => cds.getEventData(from, to),

  getScripNews: () => cds.getScripNews(`${share()}/5`),
  getHotPursuit: () => cds.getHotPursuit('1/v1/3/'),
  getSectorList: () => cds.getSectorList('-/-/'),
  getSectorWiseNews: async () => cds.getSectorWiseNews(`${await sector()}/1/2/`),
  async getSectorWiseNewsDetails() {
    const { ResponseObject } = await cds.getSectorWiseNews(`${await sector()}/1/2/`)
    return cds.getSectorWiseNewsDetails(`${ResponseObject.resultset[0]!.SNo}/`)
  },
  getAnnouncement: () => cds.getAnnouncement('/NSE/1/2'),
  getIndianMarketNews: () => cds.getIndianMarketNews({}),
  getInsuranceNews: () => cds.getInsuranceNews({}),
  getNewsDetails: () => cds.getNewsDetails({}),

  getPremiumDiscount: () => cds.getPremiumDiscount('premium/-/1/2/'),
  getBulkBlockData: () => cds.getBulkBlockData(`nse/bulk/${from}/${to}/1/2`),
  getMergerDemergerData: () => cds.getMergerDemergerData(`${from}/${to}`),
  getFIIDIIMFData: () => cds.getFIIDIIMFData('FII'),
  getTopDividend: () => cds.getTopDividend('-/-/'),
  getFIIHoldingTrend: () => cds.getFIIHoldingTrend('-/-/'),
  getTurnaroundYrOnYr: () => cds.getTurnaroundYrOnYr('-/-/'),
  getTurnaroundQtrOnQtr: () => cds.getTurnaroundQtrOnQtr('-/-/'),
  getCAGRNetProfit: () => cds.getCAGRNetProfit('-/-/'),
  getCAGRNetSales: () => cds.getCAGRNetSales('-/-/'),
  getNearestToBookValue: () => cds.getNearestToBookValue('-/-/'),
  getWorldIndices: () => cds.getWorldIndices(),
  getIndexConstituents: () => cds.getIndexConstituents('/NSE/nifty 50/100'),
  getMergerAcquisitions: () => cds.getMergerAcquisitions({}),
  getMergerAcquisitionResult: () => cds.getMergerAcquisitionResult({}),
  getBulkBlockDetails: () => cds.getBulkBlockDetails({}),
  getFIIDIIMFDetails: () => cds.getFIIDIIMFDetails({}),
  getDelistedShares: () => cds.getDelistedShares({}),
  getPutCallRatio: () => cds.getPutCallRatio({}),

  getAllIpoList: () => cds.getAllIpoList('/1/10/'),
  getRegistrarIpoInfo: () => cds.getRegistrarIpoInfo('/IPO200/'),
  getOpenIpoList: () => cds.getOpenIpoList('/-/'),
  getCloseIpoList: () => cds.getCloseIpoList('/-/'),
  getForthComingIpoList: () => cds.getForthComingIpoList('/-/'),
  getIpoFpoSynopsisData: () => cds.getIpoFpoSynopsisData('/-/'),
  getOpenFpoList: () => cds.getOpenFpoList({}),
  getCloseFpoList: () => cds.getCloseFpoList({}),
  getForthComingFpoList: () => cds.getForthComingFpoList({}),

  getMFSchemePerformance: async () => cds.getMFSchemePerformance(await fund()),
  getMFSchemeRelatedData: async () => cds.getMFSchemeRelatedData(await fund()),
  getMFSchemePortfolio: async () => cds.getMFSchemePortfolio(`${await fund()}&type=0`),

  getCdsBroadcast: () => cds.getCdsBroadcast({ scrips: [{ mkt: 'NSE_EQ', token: reliance().nToken }] }),
  getindexBroadcast: () => cds.getindexBroadcast({ scrips: [quote] }),
  getAboutUsData: () => cds.getAboutUsData(),
  getAuthToken: () => cds.getAuthToken('ZOLT01', 'R1'),
}
