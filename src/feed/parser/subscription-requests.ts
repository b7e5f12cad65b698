import { clsConstants as c } from '@/core/constants'
import type { clsBestFiveRequest, clsScripKey } from '@/core/records'
import { safely } from '@/core/screen/guard'
import { g } from '@/core/state'
import { field, messageText, request, session, template, tenant } from './request-text'

const scrip = (segment: number, token: string | number) =>
  field(c.C_S_TAG_MKTSEGID, segment) + c.C_S_RECORD_DELIMITER + field(c.C_S_TAG_SCRIPTOKEN, token)
const scrips = (keys: readonly clsScripKey[]) => keys.map((key) => scrip(key.MktSegId, key.token))
const operationType = (operation: number) => field(c.C_S_TAG_OPERATIONTYPE, operation)

/** Guests get their quotes by HTTP, which takes the list as it is. */
export const createTouchLineRequest = (operation: number, keys: clsScripKey[], fullLtp: boolean) =>
  safely<string | clsScripKey[]>('clsParser', 'createTouchLineRequest', '', () =>
    g.User.isGuestUser
      ? keys
      : messageText(c.C_S_MSGCODE_MULTIPLE_TOUCHLINE_REQUEST, [
          session(),
          tenant(),
          ...scrips(keys),
          ...(fullLtp ? [] : [field(c.C_S_TAG_CUMULATIVEOI, 1)]),
          operationType(operation),
          '200=1', // the server expects it
          template(),
        ]),
  )

export const createLTPTouchLineRequest = request(
  'createLTPTouchLineRequest',
  c.C_S_MSGCODE_LTP_MULTIPLE_TOUCHLINE_REQUEST,
  (operation: number, keys: clsScripKey[]) => [
    session(),
    tenant(),
    ...scrips(keys),
    operationType(operation),
    template(),
  ],
)

export const createBestFiveRequest = request(
  'createBestFiveRequest',
  c.C_S_MSGCODE_BESTFIVE_REQUEST,
  ({ Scrip: { scripDet }, OperationType }: clsBestFiveRequest) => [
    session(),
    tenant(),
    field(c.C_S_TAG_SCRIPTOKEN, scripDet.token),
    field(c.C_S_TAG_MKTSEGID, scripDet.MktSegId),
    operationType(OperationType),
    template(),
  ],
)

export const createMoreIndicesInfoRequest = request(
  'createMoreIndicesInfoRequest',
  c.C_S_MSGCODE_MORE_INDICES_REQUEST,
  (operation: number, indices: { MktSegId: number; Token: string | number }[]) => [
    session(),
    ...indices.map(({ MktSegId, Token }) => scrip(MktSegId, Token)),
    operationType(operation),
    template(),
  ],
)

/** `Data` is a run of finished fields. */
export const createIndexSubscriptionRequest = request(
  'createIndexSubscriptionRequest',
  c.C_S_MSGCODE_INDEX_SUBSCRIPTION_REQUEST,
  ({ Data }: { Data: string }) => [field(c.C_V_TAG_SI_TEMPLATEID, g.DefaultSITemplate), Data, template()],
)
