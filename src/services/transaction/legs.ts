import type { ScripMasterRow } from '@/core/records'
import { g } from '@/core/state'
import type { SecondLegRequest, SpreadLegsRequest } from '../records'
import { post } from './calls'

/** The contract that the gateway proposes beside the first leg of a multileg order. */
export const getScripForSecondLeg = (first: SecondLegRequest) =>
  post<ScripMasterRow>('getScripForSecondLeg', `${g.LocalComId}${g.versionId}/getScripForSecondLeg`, first)

/** The two contracts of a spread, the near one first. */
export const getScripFromSpreadSymbol = (spread: SpreadLegsRequest) =>
  post<ScripMasterRow[]>(
    'getScripFromSpreadSymbol',
    `${g.LocalComId}${g.versionId}/getScripFromSpreadSymbol`,
    spread,
  )
