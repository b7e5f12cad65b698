/** Operation types of live-data requests, sent unchanged to the broadcast server. */
export const ADD = 1
export const REMOVE = 2

export type LiveDataOperation = typeof ADD | typeof REMOVE
