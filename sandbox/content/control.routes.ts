import type { Route } from '../http/router'
import { scripMaster } from './scrip-master'

/** For tests: phones find a new master although no instrument has changed. */
export const masterControl: Route[] = [
  {
    method: 'POST',
    path: '/control/new-master',
    handle: () => ({ json: { version: scripMaster.rebuild() } }),
  },
]
