// How the text messages of the broadcast server are put together.

/** Between the fields of a message. */
export const C_S_FIELD_DELIMITER = '|'
/** Between a tag and its value. */
export const C_S_NAMEVALUE_DELIMITER = '='
/** Between the parts of one record inside a field. */
export const C_S_RECORD_DELIMITER = '$'
/** Between the values of one field that holds a list. */
export const C_S_COMMA_DELIMITER = ','
/** Between the messages of one reply of the HTTP channel. */
export const C_S_MULTIRESP_DELIMITER = '\n'
/** Ends the messages of one frame. */
export const C_S_CHAR0 = '\u0000'
/** Between the messages of one frame. */
export const C_S_CHAR2 = '\u0002'

/** Between the parameters of a link; inside one value it travels as `C_S_INST_DELIMITER`. */
export const C_S_URL_PARAMERTER_DELIMITER = '&'
export const C_S_INST_DELIMITER = '~'
