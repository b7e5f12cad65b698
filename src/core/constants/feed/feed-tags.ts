// Tags of the broadcast server's fields. A tag has a text form (C_S_, to write and look up fields) and, where readers
// compare parsed numbers, a numeric form (C_V_) of the same number.
//
// Never give a tag the numbers 50 (the body of a binary touchline follows it) or 200 (a fixed field of the touchline
// request): the frame reader looks for "|50=" in every message.

// Header and logon
export const C_S_TAG_MSGVERSION = '63'
export const C_S_TAG_MSGCODE = '64'
export const C_V_TAG_MSGCODE = 64
export const C_S_TAG_MSGLENGTH = '65'
export const C_S_TAG_MSGTIME = '66'
export const C_V_TAG_MSGTIME = 66
export const C_S_TAG_USERID = '67'
export const C_V_TAG_USERID = 67
export const C_S_TAG_SESSIONID = '68'
export const C_V_TAG_SESSIONID = 68
export const C_S_TAG_GROUPID = '69'
export const C_V_TAG_TENANTID = 70
export const C_V_TAG_SI_TEMPLATEID = 71
export const C_V_TAG_QUELTLOGONTAG = 72
export const C_S_TAG_CONNECTION_TYPE = '73'
export const C_V_TAG_PWD_TYPE = 74
export const C_S_TAG_PWD = '75'
export const C_S_TAG_AUTHCODE = '76'
export const C_S_TAG_OPERATIONTYPE = '77'
export const C_V_TAG_TIME = 78

// The scrip
export const C_S_TAG_MKTSEGID = '1'
export const C_V_TAG_MKTSEGID = 1
export const C_S_TAG_SCRIPTOKEN = '2'
export const C_V_TAG_SCRIPTOKEN = 2
export const C_S_TAG_SYMBOL = '3'
export const C_V_TAG_SYMBOL = 3
export const C_S_TAG_SERIES = '4'
export const C_V_TAG_SERIES = 4
export const C_S_TAG_INSTRUMENTID = '5'
export const C_V_TAG_INSTRUMENTID = 5
export const C_S_TAG_EXPIRYDATE = '6'
export const C_V_TAG_EXPIRYDATE = 6
export const C_S_TAG_STRIKEPRICE = '7'
export const C_V_TAG_STRIKEPRICE = 7
export const C_S_TAG_OPTIONTYPE = '8'
export const C_V_TAG_OPTIONTYPE = 8
export const C_S_TAG_DECIMALLOCATOR = '9'
export const C_V_TAG_DECIMALLOCATOR = 9
export const C_S_TAG_ISIN_NO = '10'
export const C_S_TAG_ISSPREADSCRIP = '11'

// Quotes
export const C_S_TAG_LTP = '12'
export const C_S_TAG_LTQ = '13'
export const C_S_TAG_LTT = '14'
export const C_S_TAG_LUT = '15'
export const C_S_TAG_ATP = '16'
export const C_S_TAG_VOLUME = '17'
export const C_V_TAG_VOLUME = 17
export const C_V_TAG_VALUE = 18
export const C_S_TAG_BUYQTY = '19'
export const C_S_TAG_BUYPRICE = '20'
export const C_S_TAG_SELLQTY = '21'
export const C_S_TAG_SELLPRICE = '22'
export const C_S_TAG_TOTBUYQTY = '23'
export const C_S_TAG_TOTSELLQTY = '24'
export const C_S_TAG_OPENPRICE = '25'
export const C_V_TAG_OPENPRICE = 25
export const C_S_TAG_HIGHPRICE = '26'
export const C_V_TAG_HIGHPRICE = 26
export const C_S_TAG_LOWPRICE = '27'
export const C_V_TAG_LOWPRICE = 27
export const C_S_TAG_CLOSEPRICE = '28'
export const C_S_TAG_PREVCLOSEPRICE = '29'
export const C_S_TAG_DISABLEPREVCLOSEPRICE = '30'
export const C_S_TAG_INDICATIVECLOSEPRICE = '31'
export const C_S_TAG_NETCHANGEINRS = '32'
export const C_S_TAG_NETCHANGEFROMPREVCLOSE = '33'
export const C_S_TAG_PERCENTAGECHANGE = '34'
export const C_V_TAG_PERCENTAGECHANGE = 34
export const C_S_TAG_CHANGEINDICATOR = '35'
export const C_S_TAG_LIFETIMEHIGH = '36'
export const C_V_TAG_LIFETIMEHIGH = 36
export const C_S_TAG_LIFETIMELOW = '37'
export const C_V_TAG_LIFETIMELOW = 37
export const C_S_TAG_DPR = '38'
export const C_S_TAG_TRADE_EXECUTION_RANGE = '39'
export const C_S_TAG_OPENINTEREST = '40'
export const C_S_TAG_PERC_OPENINTEREST = '41'
export const C_S_TAG_HIGH_OPENINTEREST = '42'
export const C_S_TAG_LOW_OPENINTEREST = '43'
export const C_S_TAG_CUMULATIVEOI = '44'
/** Numbers of orders at one level of the market depth. */
export const C_S_TAG_BUYERS = '45'
export const C_S_TAG_SELLERS = '46'

// Indices and market lists
export const C_S_TAG_INDEXTYPE = '80'
export const C_S_TAG_INDEXNAME = '81'
export const C_S_TAG_INDEXVALUE = '82'
export const C_S_TAG_CLOSING_INDEX_VALUE = '83'
export const C_S_TAG_MKTCAPITALIZATION = '84'
export const C_S_TAG_BCASTREQTYPE = '85'
export const C_S_TAG_MARKETTYPE = '86'
export const C_S_TAG_MINVALUE = '87'
export const C_S_TAG_MAXVALUE = '88'
export const C_S_TAG_NOOFRECORDS = '89'

// News
export const C_S_TAG_NEWSID = '100'
export const C_S_TAG_NEWSTYPE = '101'
export const C_S_TAG_NEWS_ACTIVEFLAG = '102'
export const C_S_TAG_NEWS_CATEGORIES = '103'
export const C_S_TAG_NEWS_ERRORCODE = '104'
export const C_S_TAG_NEWS_HEADLINE = '105'
export const C_S_TAG_NEWS_OLDTOKEN = '106'
export const C_S_TAG_NEWS_VENDORCODE = '107'

// Alerts
export const C_S_TAG_ALERT_SUBJECT = '110'
export const C_S_TAG_ALERTERRORCODE = '111'

// Permissions of the login
export const C_S_TAG_LOGINALLOWED = '115'
export const C_S_TAG_EXCHANGEALLOWED = '116'
export const C_V_TAG_MARGINPLUSALLOWED = 117

// Orders and position conversions
export const C_V_TAG_ORDREQUEST_TYPE = 120
export const C_V_TAG_ORDRESPONSE_TYPE = 121
export const C_V_TAG_ORDSTATUS = 122
export const C_V_TAG_ORDERSUBMITSTATUS = 123
export const C_V_TAG_ORDERRORSTRING = 124
export const C_V_TAG_CLIENTORDERNO = 125
export const C_V_TAG_GATEWAYORDERNO = 126
export const C_V_TAG_ORDEXCHORDERNO = 127
export const C_V_TAG_BO_GATEWAYORDERNO = 128
export const C_V_TAG_BUYORSELL = 129
export const C_V_TAG_ORIGQTY = 130
export const C_V_TAG_PRODUCTTYPE = 131
export const C_V_TAG_SOURCEPRODTYPE = 132
export const C_V_TAG_CLIENTID = 133
export const C_V_TAG_PARTICIPANTID = 134
export const C_V_TAG_BSEPARTTYPE = 135
export const C_V_TAG_USERMARKS = 136

/** Tag of the heartbeat's request id. */
export const C_S_MSGCODE_APP_HEARTBEAT_REQUESTID = '140'

/** The protocol version, the value of the version field. */
export const C_S_TAG_COMMPROTOCOL = 'VQ3.0'
