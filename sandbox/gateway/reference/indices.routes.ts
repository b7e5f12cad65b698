/*
 * Lists the indices with their segment mask and token; one without a symbol goes by its name in
 * sIndex and is never a default index.
 */
import { indices } from '../../market/indices'
import { reference, result } from './reference'

export const routes = [
  reference('GET', 'v1/getIndexDetails', () =>
    result(
      indices.map(({ segment, token, name, symbol }) => ({
        nMarketSegmentId: segment.mask,
        nToken: token,
        sIndex: symbol || name,
        sIndexDesc: name,
        // Those whose futures everybody trades are on everybody's first page.
        nIsDefaultIndex: ['NIFTY', 'BANKNIFTY', 'SENSEX'].includes(symbol) ? 1 : 0,
        cIsIndex: 'Y',
      })),
    ),
  ),
]
