/** The prefixes of the gateway's services whose names the app gets with its build. */
export const TRANSACTIONAL = 'transactional/'
export const ALERTS = 'alerts/'
export const ANALYTICS = 'analytics/'
