import { g } from '@/core/state'
import type { Numeric } from '@/market/numbers'
import { path, query } from '../gateway'
import type { MandateFilter, MandateRow } from '../records'
import { get, post } from './calls'

export const getMFMandateReport = ({ mandateStatus, mandateType, mandateId }: MandateFilter) =>
  get<MandateRow[]>(
    'getMFMandateReport',
    path`${g.versionId}/mutualfund/master/mandate` +
      query({ MandateStatus: mandateStatus, MandateType: mandateType, MandateId: mandateId }),
  )

export const getMFMandateTypeConfig = () =>
  get('getMFMandateTypeConfig', path`${g.versionId}/mutualfund/mandate/configuration`)

export const registerMandate = (mandate: object) =>
  post('registerMandate', path`${g.versionId}/mutualfund/mandate/register`, mandate)

/** The form to sign: a PDF in Base64. */
export const getInputMandate = (mandateId: Numeric) =>
  get<string>('getInputMandate', `v1/mutualfund/mandate/report${query({ mandate_id: mandateId })}`)
