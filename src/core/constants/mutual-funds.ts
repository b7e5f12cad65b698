/** Kinds of fund orders: the names the screens and addresses use, and the gateway's codes. */
export const C_S_MF_TRANSACTION_NAME_LUMPSUM = 'lumpsum'
export const C_S_MF_TRANSACTION_NAME_PURCHASE = 'purchase'
export const C_S_MF_TRANSACTION_NAME_SIP = 'sip'
export const C_S_MF_TRANSACTION_NAME_REDEEM = 'redeem'
export const C_S_MF_TRANSACTION_NAME_SWP = 'swp'
export const C_S_MF_TRANSACTION_NAME_STP = 'stp'
export const C_S_MF_TRANSACTION_NAME_SWITCH = 'switch'

/**
 * A code cannot be had by putting the name in capitals: 'sip' does give 'SIP', but 'purchase' must
 * give 'P' and 'redeem' 'R'. Lumpsum has a name and no code of its own here.
 */
export const C_S_MF_TRANSACTION_TYPE_PURCHASE = 'P'
export const C_S_MF_TRANSACTION_TYPE_REDEEM = 'R'
export const C_S_MF_TRANSACTION_TYPE_SIP = 'SIP'
export const C_S_MF_TRANSACTION_TYPE_SWP = 'SWP'
export const C_S_MF_TRANSACTION_TYPE_STP = 'STP'
export const C_S_MF_TRANSACTION_TYPE_SWITCH = 'SWITCH'

/** How units are held. */
export const C_S_MF_TRANSMODE_DEMAT_VALUE = 'D'
/**
 * The same letter as a purchase in the transaction types, so a bare 'P' means something only
 * together with the field it came from.
 */
export const C_S_MF_TRANSMODE_PHYSICAL_VALUE = 'P'
export const C_S_MF_TRANSMODE_BOTH_VALUE = 'B'
export const C_S_MF_TRANSMODE_DEMAT_TEXT = 'Demat'
export const C_S_MF_TRANSMODE_PHYSICAL_TEXT = 'Physical'

/**
 * Each code is the first letter of the text shown for it, hence 'H' for Half-Yearly. They are
 * strings in spite of the `C_V_` prefix.
 */
export const C_V_MF_FREQUENCY_DAILY = 'D'
export const C_V_MF_FREQUENCY_WEEKLY = 'W'
export const C_V_MF_FREQUENCY_MONTHLY = 'M'
export const C_V_MF_FREQUENCY_QUERTERLY = 'Q'
export const C_V_MF_FREQUENCY_SEMIANNUALLY = 'H'
export const C_V_MF_FREQUENCY_YEARLY = 'Y'
export const C_S_MF_FREQUENCY_NAME_DAILY = 'Daily'
export const C_S_MF_FREQUENCY_NAME_WEEKLY = 'Weekly'
export const C_S_MF_FREQUENCY_NAME_MONTHLY = 'Monthly'
export const C_S_MF_FREQUENCY_NAME_QUERTERLY = 'Quarterly'
export const C_S_MF_FREQUENCY_NAME_SEMIANNUALLY = 'Half-Yearly'
export const C_S_MF_FREQUENCY_NAME_YEARLY = 'Yearly'

export const C_S_MF_REDEMPTIONTYPE_UNITS_TEXT = 'Units'
export const C_S_MF_REDEMPTIONTYPE_AMOUNT_TEXT = 'Amount'
export const C_S_MF_REDEMPTIONTYPE_ALLUNIT_TEXT = 'All Units'

/** The two lists of fund orders. */
export const C_S_MF_SCRIP_ORDERS_TEXT = 'orders'
export const C_S_MF_SCRIP_SYSTEMATIC_ORDERS_TEXT = 'systematicorders'

// Order states: what to show, and the gateway's codes.
export const C_S_MF_ORDER_STATUS_OPEN = 'PENDING'
export const C_S_MF_ORDER_STATUS_INPROCESS = 'INPROCESS'
export const C_S_MF_ORDER_STATUS_EXECUTED = 'EXECUTED'
export const C_S_MF_ORDER_STATUS_REJECTED = 'REJECTED'
export const C_S_MF_ORDER_STATUS_CANCELLED = 'CANCELLED'
export const C_S_MF_ORDER_STATUS_PAUSED = 'PAUSED'
export const C_S_MF_ORDER_STATUS_ACTIVE = 'ACTIVE'
export const C_S_MF_ORDER_STATUS_COMPLETED = 'COMPLETED'
/**
 * The value has a space where the constant's name has none; a comparison must use the value as it
 * stands.
 */
export const C_S_MF_ORDER_STATUS_PAYMENTAWAITED = 'PAYMENT AWAITED'
export const C_S_MF_ORDER_STATUS_XMITTED = 'XMITTED'
/**
 * Numbers, unlike the texts above, so a strict comparison with a code that arrives as text fails.
 * Gateway-rejected (12) and stopped (13) have no text of their own in this list.
 */
export const C_V_MF_ORDER_STATUS_REJECTED = 4
export const C_V_MF_ORDER_STATUS_CANCELLED = 5
export const C_V_MF_ORDER_STATUS_COMPLETED = 8
export const C_V_MF_ORDER_STATUS_GATEWAYREJECTED = 12
export const C_V_MF_ORDER_STATUS_STOPPED = 13

/** Largest amounts of a mandate, in rupees: electronic, and online or on paper. */
export const C_V_E_MANDATE_MAX_AMOUNT = 1000000
/**
 * Ten times the electronic limit: 1,00,00,000 (one crore) against 10,00,000 (ten lakh).
 */
export const C_V_I_X_MANDATE_MAX_AMOUNT = 10000000
