// Initial public offers.

export const C_S_IPO_DESC = 'IPO'
export const C_S_IPO_TERMS_CONDITION_FILE = 'ipoTermsCondition.html'

/** Bid modes. */
export const C_S_IPO_NEW_ORDER = 'N'
export const C_S_IPO_MODIFY_ORDER = 'M'
/** Payment mode of a bid. */
export const C_S_UPI = 'UPI'
/** Price kind of a fixed-price issue. */
export const C_S_IPO_APP_TYPE_FIXED = 'FIXED'

/** Investor categories. */
export const C_S_IPO_APP_CATEGORY_RETAIL = 'RETAIL'
export const C_S_IPO_APP_CATEGORY_NIB = 'NIB'
export const C_S_IPO_APP_CATEGORY_QIB = 'QIB'
export const C_S_IPO_APP_CATEGORY_EMP = 'EMP'
export const C_S_IPO_APP_CATEGORY_SHA = 'SHA'
export const C_S_IPO_APP_CATEGORY_POL = 'POL'
/**
 * The leading space lets this follow directly on the sentence that it is appended to.
 */
export const C_S_IPO_APP_EXCEED_AMOUNT_ERRORMSG = ' To bid for more, please choose another category.'

// States of an issue and of an application, in capitals.
export const C_S_IPO_ORDERSTATUS_UPCOMMING = 'UPCOMING'
/**
 * States are matched by their whole text, so capitals and spaces count.
 */
export const C_S_IPO_ORDERSTATUS_ONGOING = 'ONGOING'
export const C_S_IPO_ORDERSTATUS_CLOSED = 'CLOSED'
export const C_S_IPO_ORDERSTATUS_CONFIRMED = 'CONFIRMED'
export const C_S_IPO_ORDERSTATUS_PENDING = 'PENDING'
export const C_S_IPO_ORDERSTATUS_INPROCESS = 'INPROCESS'
export const C_S_IPO_ORDERSTATUS_MODIFIED = 'MODIFIED'
export const C_S_IPO_ORDERSTATUS_REJECTED = 'REJECTED'
export const C_S_IPO_ORDERSTATUS_CANCEL = 'CANCELLED'
/**
 * This spelling and the next, with a space, are different strings: a check for a cancellation by
 * the user that tests just one of them misses the other. Plain 'CANCELLED' is a third value, not a
 * prefix that covers them.
 */
export const C_S_IPO_ORDERSTATUS_USERCANCELLED = 'USERCANCELLED'
export const C_S_IPO_ORDERSTATUS_USER_CANCELLED = 'USER CANCELLED'
export const C_S_IPO_ORDERSTATUS_ADMIN_CANCELLED = 'ADMIN CANCELLED'
export const C_S_IPO_ORDERSTATUS_EXCHANGE_CANCELLED = 'EXCHANGE CANCELLED'
/**
 * Revisions and cancellations each have a request and a rejection. A test for the word 'REJECTED'
 * anywhere in the text would therefore also catch an application of which merely the change was
 * refused.
 */
export const C_S_IPO_ORDERSTATUS_REVISION_REQUEST = 'REVISION REQUEST'
export const C_S_IPO_ORDERSTATUS_REVISION_REJECTED = 'REVISION REJECTED'
export const C_S_IPO_ORDERSTATUS_CANCELLATION_REQUEST = 'CANCELLATION REQUEST'
export const C_S_IPO_ORDERSTATUS_CANCELLATION_REJECTED = 'CANCELLATION REJECTED'
export const C_S_IPO_ORDERSTATUS_PI_MODIFICATION_REQ = 'PI MODIFICATION REQUEST'
export const C_S_IPO_ORDERSTATUS_PI_MODIFIED = 'PI MODIFIED'
export const C_S_IPO_ORDERSTATUS_PI_REJECTED = 'PI REJECTED'
export const C_S_IPO_ORDERSTATUS_ALLOCATED = 'ALLOCATED'

// State of the payment: the gateway's code and what to show for it.
export const C_S_IPO_PAYMENT_CODE_P = 'P'
export const C_S_IPO_PAYMENT_CODE_S = 'S'
export const C_S_IPO_PAYMENT_CODE_F = 'F'
export const C_S_IPO_PAYMENT_CODE_R = 'R'
/**
 * Begins with the same letter as the code 'R', so compare the whole code: a test of the first
 * letter would take a release for a rejection.
 */
export const C_S_IPO_PAYMENT_CODE_REL = 'REL'
/**
 * Mixed case, unlike the order states: 'Pending' here does not equal the 'PENDING' of an
 * application.
 */
export const C_S_IPO_PAYMENT_STATUS_PENDING = 'Pending'
export const C_S_IPO_PAYMENT_STATUS_SUCCESS = 'Success'
export const C_S_IPO_PAYMENT_STATUS_FAILED = 'Failed'
export const C_S_IPO_PAYMENT_STATUS_Rejected = 'Rejected'
export const C_S_IPO_PAYMENT_STATUS_RELEASE = 'Released'
