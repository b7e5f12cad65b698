import { MessageService as m } from '.'
import { checkCalls, row } from '../testing/check-calls'

checkCalls('MessageService', m, [
  row(m.getFCMNotification, ['10'], 'POST nontransactional/1/v1/getFCMNotification', {
    userId: 'A&B',
    groupId: 'R 1',
    userType: 'R',
    deviceType: 'android',
    siTemplate: 'TOLV',
    recordCount: '10',
  }),
  row(m.brokerMessages, [2, 25], 'GET nontransactional/1/v1/brokerMessages?pageNo=2&pageSize=25'),
  row(m.orderMessages, [1, '10'], 'GET nontransactional/1/v1/orderMessages?pageNo=1&pageSize=10'),
  row(
    m.exchangeMessages,
    ['NSE_EQ', 1, 3, 25],
    'GET nontransactional/1/v1/exchangeMessages/NSE_EQ?noofhrs=1&pageNo=3&pageSize=25',
  ),
])
