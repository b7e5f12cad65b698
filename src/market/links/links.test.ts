import { beforeEach, describe, expect, test, vi } from 'vitest'
import { clsConstants as c, clsAppConfigConstants as keys } from '@/core/constants'
import { clsUser, type DepositoryAccount } from '@/core/records'
import { faults } from '@/core/screen/guard'
import { g } from '@/core/state'
import { clsTradingMethod as trading } from '..'

const account: DepositoryAccount = {
  sDepository: c.C_S_EDIS_ODRREQ_DEPOSITORY_NSDL,
  sDPId: 'IN300011',
  nBeneficiaryAccountNumber: '0000123',
  URL: 'https://depository.example/authorise',
  ISIN: ' INE002A01018 ',
  SecurityDescription: 'A&B & C',
  QuantityToHold: 5,
}
const cdsl = { ...account, sDepository: c.C_S_EDIS_ODRREQ_DEPOSITORY_CDSL, sDPId: '12345678' }
const holdings = [
  { sISINCode: 'INE002A01018', nEDISQty: 5, sSecurityDesc: 'RELIANCE' },
  { sISINCode: 'INE009A01021', nEDISQty: 7, sSecurityDesc: 'INFY' },
]

beforeEach(() => {
  g.User = Object.assign(new clsUser(), { userId: 'ZOLT01', OCToken: 'a+b/c', groupId: 'HO', userCode: '77' })
  g.dConfigMaster.Clear()
})

const queryOf = (link: string) =>
  new URLSearchParams(Buffer.from(link.split('?enct=')[1] ?? '', 'base64').toString())
const authorise = (from: DepositoryAccount, isAfterMarket = false) =>
  queryOf(trading.generateEDISUrl(from, 'NSE', 'EQUITIES', 1, holdings, 'DELIVERY', isAfterMarket, 1))
const isins = (query: URLSearchParams) =>
  JSON.parse(query.get('ScripDetails') ?? '').map(({ ISIN }: { ISIN: string }) => ISIN)

describe('authorisation of a sale', () => {
  test('carries the client, the account and the scrips', () => {
    const query = authorise(cdsl)
    expect(Object.fromEntries(query)).toMatchObject({
      sessionID: 'a+b/c',
      isin: 'INE002A01018',
      instrument: 'Equity',
      quantity: '5',
      dpId: '345678',
      clientId: '123456780000123',
      producttype: 'D',
      amo: 'N',
      theme: 'L',
    })
    expect(JSON.parse(query.get('ScripDetails') ?? '')[1]).toEqual({
      ISIN: 'INE009A01021',
      Quantity: 7,
      ISINName: 'INFY',
      SettlmtCycle: 'T1',
    })
  })

  test.each([
    ['', 1, false],
    ['on', 2, false],
    ['true', 2, true],
  ])('NSDL with several shares "%s" lists %i, request id: %s', (setting, scrips, hasRequest) => {
    g.dConfigMaster.Add(keys.APP_MULTI_ISIN_NSDL, setting)
    const query = authorise(account)
    expect(isins(query)).toHaveLength(scrips)
    expect(query.get('ReqId')).toBe(hasRequest ? g.User.EDISReqId : null)
    expect(query.has('ReqId')).toBe(hasRequest)
  })

  test('after the market closed it is for the scrip at hand alone', () => {
    const query = authorise(cdsl, true)
    expect([isins(query), query.get('amo')]).toEqual([['INE002A01018'], 'Y'])
    expect(query.get('ScripDetails')).toContain('"Aamp;B ~ C"')
  })

  test('without a scrip there is no link', () => {
    const report = vi.spyOn(faults, 'report').mockReturnValue()
    expect(trading.generateEDISUrl({ ...account, ISIN: undefined }, 'NSE', 'EQUITIES', 1, [])).toBe('')
    expect(report).toHaveBeenCalledWith(expect.objectContaining({ method: 'generateEDISUrl' }))
  })
})

test('revocation goes to the broker’s own page, when there is one', () => {
  expect(trading.generateEDISRevokeUrl(cdsl, holdings)).toBe('')
  g.dConfigMaster.Add(keys.APP_PELLOW_URL, 'https://trade.example/')
  const [page, query] = trading.generateEDISRevokeUrl(cdsl, holdings).split('?')
  expect(page).toBe(`https://trade.example/${c.C_S_EDIS_REVOKE_PELLOW_PAGE}`)
  expect(new URLSearchParams(query).get('sessionID')).toBe('a+b/c')
})

test.each([
  ['12345678', '0000-123', ['345678', '123456780000123']],
  ['1234', '5#6', ['001234', '123456']],
])('CDSL knows %s, %s as %s', (sDPId, nBeneficiaryAccountNumber, ids) => {
  expect(trading.findDPAndClientID({ ...cdsl, sDPId, nBeneficiaryAccountNumber }, 'CDSL')).toEqual(ids)
})

test('configured pages', () => {
  const url = `https://calc.example/b?u=${c.C_S_LINK_UID}&p=${c.C_S_LINK_PRICE}&l=${c.C_S_LINK_PRICELOCATOR}`
  expect(trading.getBrokerageURL({ url, price: '$&1' })).toBe(
    `https://calc.example/b?u=ZOLT01&p=$&1&l=${c.C_S_LINK_PRICELOCATOR}`,
  )
  const packed = trading.getBrokerageURL({ url, type: '1', price: 10, priceLocator: 100 })
  expect(packed).toBe(`https://calc.example/b?type=1&enct=${btoa('u=ZOLT01&p=10&l=100')}`)
  expect(trading.getBrokerageURL({ url: 'https://calc.example/b' })).toBeUndefined()
})
