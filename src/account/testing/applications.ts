import type { IPOBidRow } from '@/services'
import { ipoBidRow } from '@/services/records/public-issue-bids'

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
