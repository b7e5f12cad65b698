import type { CDSResponse } from '../records'

/** The rows of a reply; none when the server says that it has no data. */
export const rowsOf = <Row>({ ResponseObject }: CDSResponse<Row[]>): Row[] =>
  ResponseObject?.type?.toUpperCase() === 'SUCCESS' ? (ResponseObject.resultset ?? []) : []
