import { asking } from '@/core/http'
import { record, rows, text } from '@/core/kinds'
import { g } from '@/core/state'
import type { Numeric } from '@/market/figures/numbers'
import { path, query, unread } from '../gateway'
import type { MandateFilter } from '../records'
import { mandate } from '../records/mutual-funds/fund-schemes'
import { get, post } from './calls'

export const getMFMandateReport = ({ mandateStatus, mandateType, mandateId }: MandateFilter) =>
  get(
    'getMFMandateReport',
    asking(
      path`${g.versionId}/mutualfund/master/mandate` +
        query({ MandateStatus: mandateStatus, MandateType: mandateType, MandateId: mandateId }),
    ),
    { data: rows(mandate) },
  )

export const getMFMandateTypeConfig = () =>
  get('getMFMandateTypeConfig', path`${g.versionId}/mutualfund/mandate/configuration`, {
    data: rows(record({})),
  })

export const registerMandate = (registration: object) =>
  post('registerMandate', path`${g.versionId}/mutualfund/mandate/register`, registration, unread)

/** The form to sign: a PDF in Base64. */
export const getInputMandate = (mandateId: Numeric) =>
  get('getInputMandate', `v1/mutualfund/mandate/report${query({ mandate_id: mandateId })}`, { data: text })
