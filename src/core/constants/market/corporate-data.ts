// Values of the corporate-data server.

/** `type` of a good reply, in capitals. */
export const CDS_SUCCESS = 'SUCCESS'
export const CDS_PAGE_NO = 1
export const CDS_PAGE_SIZE = 10
export const CDS_NSE = 'NSE'
export const CDS_BULKBLOCK_EXCHANGE = 'nse'
