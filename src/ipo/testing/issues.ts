import type { IPOBidRow } from '@/services'
import { ipoBidRow } from '@/services/records/public-issue-bids'
import { ipoListItem } from '@/services/records/public-issues'
import type { WholeIssue } from '../bid/bids'

/** An open issue as the cards and the sheets get it. */
export const issueOf = (fields: object = {}) =>
  ({
    ...ipoListItem({
      IPOCode: 'ACME',
      OfferName: 'Acme Ltd',
      bidStatus: 'ONGOING',
      IssueType: 'BOOK BUILDING',
      MinPrice: 785,
      MaxPrice: 827,
      MinAmount: 14_130,
      nMarketLotBIDQty: 18,
      nMinimumLotBIDQty: 1,
      ...fields,
    }),
    CO_CODE: '',
    displayStartDate: '-',
    displayEndDate: '-',
    isclosedIpo: false,
    ...fields,
  }) as WholeIssue

/** A pending application with two bids. */
export const applicationOf = (fields: object = {}): IPOBidRow =>
  ipoBidRow({
    ipoCode: 'ACME',
    sIPOCode: 'S-ACME',
    applicationNo: '0042',
    transactionNo: 'T5',
    bidStatusName: 'Pending',
    appCategoryCode: 'retail',
    Series: 'EQ',
    DPId: 'D9',
    BeneficiaryId: 'B9',
    paymentMode: 'UPI',
    UPIId: 'own@bank',
    amountToPay: 10_000,
    bids: [
      { bidNo: 'BID 1', price: 800, lot: 3, cutOff: false },
      { bidNo: 'BID 2', price: 827, lot: 2, cutOff: true },
    ],
    ...fields,
  })
