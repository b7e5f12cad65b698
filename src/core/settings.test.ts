import { expect, test, vi } from 'vitest'
import { settings } from './settings'

let sent: Record<string, string | undefined> = {}
vi.mock('@/core/state', () => ({ g: { dConfigMaster: { getItem: (key: string) => sent[key] } } }))

type Case = [setting: keyof typeof settings, key: string, read: [text: string | undefined, value: unknown][]]

const onInAnyCase: Case[2] = [
  [undefined, false],
  ['', false],
  ['on', true],
  [' True ', true],
  ['1', false],
]
const onlyOn: Case[2] = [
  [undefined, false],
  ['ON', true],
  ['on', false],
  ['TRUE', false],
]

test.each<Case>([
  ['showsBranches', 'APP_SHOW_BRANCHES', onInAnyCase],
  ['usesAlertEngine', 'APP_KORVEL_ALERT', onInAnyCase],
  ['streamsWithoutSession', 'APP_FREE_STREAMING', onlyOn],
  ['feedLoginByToken', 'APP_BCAST_TOKEN_ENABLE', onlyOn],
  ['offersPreferredExchange', 'DEFAULT_EXCHANGE_HOLDING', onlyOn],
  [
    'warnsOfBannedScrips',
    'APP_BANNED_SCRIP_POPUP',
    [
      [undefined, false],
      ['on', true],
      ['true', true],
    ],
  ],
  [
    'offersEquitySip',
    'APP_SHOW_EQSIP',
    [
      [undefined, false],
      ['ON', true],
      ['on', false],
      ['true', true],
    ],
  ],
  [
    'marksAfterMarketOrders',
    'APP_AMO_MODE',
    [
      ['true', true],
      ['ON', false],
    ],
  ],
  [
    'offersOrderCarts',
    'APP_ORDERCART',
    [
      [undefined, false],
      ['on', true],
      ['TRUE', false],
    ],
  ],
  [
    'offersFundTransfer',
    'APP_TRANSFER_FUNDS',
    [
      [undefined, true],
      ['off', false],
      ['0', true],
    ],
  ],
  [
    'offersWithdrawal',
    'APP_WITHDRAW_FUNDS',
    [
      [undefined, true],
      ['False', false],
      ['0', false],
      ['2', true],
    ],
  ],
  [
    'withdrawalKey',
    'APP_WITHDRAW_FUNDS',
    [
      ['true', '1'],
      ['2', '2'],
    ],
  ],
  [
    'firstLoginOfDayIsFull',
    'APP_FIRST_LOGIN_OF_DAY',
    [
      [undefined, true],
      ['', true],
      ['OFF', false],
    ],
  ],
  [
    'readsOtpMessages',
    'APP_SMS_AUTO_READ',
    [
      [undefined, false],
      ['OFF', false],
      ['ON', true],
    ],
  ],
  [
    'warnsOfOldWebView',
    'APP_WEBVIEW_SHOW_ALERT',
    [
      [undefined, true],
      ['ON', true],
      ['TRUE', false],
    ],
  ],
  [
    'hidesSplashAtOnce',
    'APP_SHOW_INIT',
    [
      [undefined, true],
      [' true ', true],
      ['FALSE', false],
    ],
  ],
  [
    'quickLogin',
    'APP_SESSION_TOKEN',
    [
      [undefined, 'token'],
      [' on ', 'registration'],
      ['YES', 'neither'],
    ],
  ],
  [
    'apiKeyPrefix',
    'APP_X_API_KEY_PREFIX',
    [
      [undefined, ''],
      ['null', ''],
      ['zolt', 'zolt'],
    ],
  ],
  [
    'chartUrl',
    'APP_CHART_URL',
    [
      [undefined, ''],
      ['null', ''],
      ['https://chart.example/?', 'https://chart.example/?'],
    ],
  ],
  [
    'mpinLength',
    'APP_MPIN_LEN',
    [
      [undefined, 4],
      ['6', 6],
      ['six', 4],
    ],
  ],
  [
    'minPasswordLength',
    'APP_MIN_PASSWORD_LENGTH',
    [
      [undefined, 8],
      ['6', 8],
      ['10', 10],
    ],
  ],
  [
    'otpSeconds',
    'APP_OTPTIMER',
    [
      ['0', 60],
      ['', 60],
      ['45', 45],
    ],
  ],
  [
    'scripsPerRequest',
    'APP_SCRIPS_BATCH_COUNT',
    [
      [undefined, 15],
      ['many', 15],
      ['0', 0],
    ],
  ],
  [
    'feedReconnections',
    'APP_SOCKET_RECONNECTION_RETRY_COUNT',
    [
      [undefined, undefined],
      ['-1', -1],
    ],
  ],
  [
    'messageReconnections',
    'APP_SOCKET_IO_RECONNECTION_RETRY_COUNT',
    [
      ['0', 10],
      ['-1', -1],
    ],
  ],
  [
    'paymentLinkMode',
    'APP_FA_MODE',
    [
      [undefined, undefined],
      ['0', 1],
      ['2', 2],
    ],
  ],
  [
    'guestSegments',
    'APP_GUEST_EXCHANGE_ALLOWED',
    [
      [undefined, []],
      ['["1",3]', ['1', '3']],
      ['1,3', []],
    ],
  ],
  [
    'isSingleSignOn',
    'APP_SSO_MODE',
    [
      [undefined, false],
      ['{"mode":"1"}', true],
      ['{', false],
      ['null', false],
    ],
  ],
  [
    'funds',
    'APP_FUNDS_CONFIG',
    [
      ['{"showAdd":0}', { showAdd: 0 }],
      ['[1]', undefined],
      ['text', undefined],
    ],
  ],
  [
    'reportsAnalytics',
    'APP_ANALYTICS',
    [
      ['{"status":"on"}', true],
      ['{"status":"OFF"}', false],
      ['on', false],
    ],
  ],
  [
    'tradeToTrade',
    'APP_T2T_SERIES_LIST',
    [
      [undefined, []],
      [
        '1:BE,BZ$8:T',
        [
          { segment: 1, series: ['BE', 'BZ'] },
          { segment: 8, series: ['T'] },
        ],
      ],
    ],
  ],
])('%s', (setting, key, read) => {
  for (const [text, value] of read) {
    sent = { [key]: text }
    expect([text, settings[setting]]).toEqual([text, value])
  }
})
