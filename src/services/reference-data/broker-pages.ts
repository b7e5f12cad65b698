import { record, rows, text } from '@/core/kinds'
import { g } from '@/core/state'
import { readResult, unread } from '../gateway'
import { branch, exchangeLink } from '../records/broker-pages'
import { getResult, post } from './calls'

export const getExchangeLinks = () =>
  getResult('getExchangeLinks', `${g.versionId}/getExchangeLinks`, rows(exchangeLink))

export const getBranchDetails = () => getResult('getBranchDetails', 'v1/getBranchDetails', rows(branch))

/** The picture is stored when `status` is 1; `filePath` is its place on the content server. */
export function uploadProfilePicture(picture: Blob, fileName: string) {
  // The gateway reads the parts in this order.
  const form = new FormData()
  form.append('file', new Blob([picture], { type: 'image/png' }), fileName)
  form.append('tenantId', g.LocalComId)
  form.append('userId', g.User.userId)
  return readResult(
    post('uploadProfilePicture', `${g.LocalComId}v2/uploadProfilePicture`, form, unread),
    record({ filePath: text }),
  )
}
