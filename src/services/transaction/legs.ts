import { rows } from '@/core/kinds'
import { g } from '@/core/state'
import type { SecondLegRequest, SpreadLegsRequest } from '../records'
import { legContract } from '../records/order-limits'
import { post } from './calls'

/** The contract that the gateway proposes beside the first leg of a multileg order. */
export const getScripForSecondLeg = (first: SecondLegRequest) =>
  post('getScripForSecondLeg', `${g.LocalComId}${g.versionId}/getScripForSecondLeg`, first, {
    data: legContract,
  })

/** The two contracts of a spread, the near one first. */
export const getScripFromSpreadSymbol = (spread: SpreadLegsRequest) =>
  post('getScripFromSpreadSymbol', `${g.LocalComId}${g.versionId}/getScripFromSpreadSymbol`, spread, {
    data: rows(legContract),
  })
