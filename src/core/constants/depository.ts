// Authorising the depository to release shares for a sale.

export const C_S_EDIS_ODRREQ_DEPOSITORY_CDSL = 'CDSL'
export const C_S_EDIS_ODRREQ_DEPOSITORY_NSDL = 'NSDL'
/** Appended to the address of the web trading site. */
export const C_S_EDIS_REVOKE_PELLOW_PAGE = 'edis/revoke'

/**
 * Run again and again in the depository's page. The page leaves its answer in `window.edisResult`; until then the
 * script gives an empty text, afterwards the answer as JSON text.
 */
export const C_S_EDIS_THIRD_PARTY_RESPONSE_KEY =
  '(function () { var r = window.edisResult; return !r ? "" : typeof r === "string" ? r : JSON.stringify(r) })()'

export const C_S_EDIS_ODRREQ_ERRMSG1 = 'You have used up the number of authorisations allowed per day.'
export const C_S_EDIS_ODRREQ_ERRMSG2 = 'The value exceeds the limit for a single authorisation.'
export const C_S_EDIS_ODRREQ_ERRMSG3 = 'The value exceeds what is left of your limit for today.'
export const C_S_EDIS_ODRREQ_ERRMSG4 = 'The quantity is less than your order needs.'
export const C_S_EDIS_ODRREQ_ERRMSG5 = 'Please enter a quantity to authorise.'
export const C_S_EDIS_ODRREQ_ERRMSG6 = 'The quantity exceeds what can still be authorised.'
export const C_S_EDIS_ODRREQ_ERRMSG7 = 'The quantity exceeds the authorised quantity.'
export const C_S_EDIS_ODRREQ_ERRMSG8 = 'Please enter a quantity to revoke.'
