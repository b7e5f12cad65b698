export interface LogPayload {
  /** The class. */
  file: string
  function: string
  message?: string
  desc?: string
  stack?: string
  labels?: unknown
  tags?: unknown
}
