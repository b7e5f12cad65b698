import { NONTRANSACTIONAL } from '../../src/core/constants/service-paths'
import { open } from '../gateway/gateway'
import { TENANT } from '../gateway/tenant'
import { indices } from './indices'

/** The list of all indices. */
export const indexMaster = [
  open('GET', `${NONTRANSACTIONAL}${TENANT}/v1/getIndexDetails`, () => ({
    status: true,
    result: indices.map(({ segment, token, name, symbol }) => ({
      nMarketSegmentId: segment.mask,
      nToken: token,
      sIndex: symbol || name,
      sIndexDesc: name,
      nIsDefaultIndex: symbol ? 1 : 0,
      cIsIndex: 'Y',
    })),
  })),
]
