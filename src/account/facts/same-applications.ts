import type { IPOBidRow } from '@/services'
import { bids, canModify } from '../bids'
import type { Fact } from '../send'

const bidsOf = (application?: IPOBidRow) =>
  application?.bids.map(({ price, lot, cutOff }) => [price, lot, cutOff].join()).join(';')

const read = async () => {
  const applications = await bids.read()
  if (!applications) throw new Error('The applications cannot be read')
  return applications
}

/** The client has not applied for the issue since the form opened. A second application would be rejected, or both. */
export const noOtherApplication = (issueCode: string, known: readonly IPOBidRow[]): Fact => ({
  async recheck() {
    const isKnown = (row: IPOBidRow) => known.some(({ applicationNo }) => applicationNo === row.applicationNo)
    const others = (await read()).filter((row) => row.ipoCode === issueCode && !isKnown(row))
    return others.length
      ? 'You have already applied for this issue, so nothing was sent. Please check your applications.'
      : ''
  },
})

/** An application can still be changed, and its bids are those that the client saw. */
export const sameApplication = (transactionNo: string, known: readonly IPOBidRow[]): Fact => ({
  async recheck() {
    const own = (rows: readonly IPOBidRow[]) => rows.find((row) => row.transactionNo === transactionNo)
    const now = own(await read())
    return now && canModify(now) && bidsOf(now) === bidsOf(own(known))
      ? ''
      : 'This application has changed meanwhile, so nothing was sent. Please check it and try again.'
  },
})
