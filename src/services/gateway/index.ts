export { path, query } from './address'
export { callsOf, reported, withDevice } from './calls'
export { readList, type Reset } from './list'
export { isRefused, replyText, type ApiResponse } from './reply'
