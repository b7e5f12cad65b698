export { path, query } from './address'
export { callsOf, reported, withDevice } from './calls'
export { readList, type Reset } from './list'
export { heldBack, joinOutcomes, outcomeOf, type Names, type Outcome, type OutcomeEntry } from './outcome'
export {
  asSent,
  isRefused,
  readReply,
  readResult,
  replyText,
  unread,
  type ApiResponse,
  type Contents,
  type ResultReply,
} from './reply'
export { RefusedRead, rowsFrom } from './rows-from'
