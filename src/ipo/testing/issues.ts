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
