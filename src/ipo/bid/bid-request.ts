import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'
import type { IPOBidRequest, IPOBidRow } from '@/services'
import { quantityOf, type IPOBidEntry, type WholeIssue } from './bids'

/** What the client has chosen for a new application. */
export interface BidChoices {
  Series: string
  AppCategoryCode: string
  DPId: string
  BeneficiaryId: string
}

const blank = () =>
  ({
    UserID: g.User.userId,
    GroupID: g.User.groupId,
    UCCClientID: '',
    UCCGroupID: '',
    BidMode: c.C_S_IPO_NEW_ORDER,
    PaymentMode: '',
    UpiId: '',
    BankId: '',
    BankAccountNo: '',
    TransactionNo: '',
    ReferenceNo: '',
  }) as const

/** An application that is changed keeps everything but its bids. */
const changeOf = (application: IPOBidRow, Series: string) => ({
  BidMode: c.C_S_IPO_MODIFY_ORDER,
  IPOCode: application.sIPOCode,
  Series: application.Series || Series,
  AppCategoryCode: application.appCategoryCode,
  DPId: application.DPId,
  BeneficiaryId: application.BeneficiaryId,
  PaymentMode: application.paymentMode,
  UpiId: application.UPIId,
  BankId: application.BankId,
  BankAccountNo: application.BankAccountNo,
  TransactionNo: application.transactionNo,
  ReferenceNo: Number(application.applicationNo),
})

export function bidRequest(
  issue: WholeIssue,
  entries: readonly IPOBidEntry[],
  allowsCutoff: boolean,
  choices: BidChoices,
  application?: IPOBidRow,
): IPOBidRequest {
  const terms = application ? changeOf(application, choices.Series) : { IPOCode: issue.IPOCode, ...choices }
  return {
    ...blank(),
    ...terms,
    Bids: entries.map((bid) => ({
      ActivityType: bid.BidNo ? c.C_S_IPO_MODIFY_ORDER : c.C_S_IPO_NEW_ORDER,
      Cutoff: bid.Cutoff && allowsCutoff,
      Price: Number(bid.Price),
      Qty: quantityOf(issue, bid),
      BidNo: bid.BidNo,
    })),
  }
}
