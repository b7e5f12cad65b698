/** Types of the records in the remote log. */
export const C_S_LOGTYPE_APPERROR = 'APPERROR'
export const C_S_LOGTYPE_INFO = 'INFO'
