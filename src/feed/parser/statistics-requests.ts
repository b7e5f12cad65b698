import { clsConstants as c } from '@/core/constants'
import { field, request, session, template } from './request-text'

export interface IndexDetailsRequest {
  SegmentId: number | string
}

/** Asks for top gainers and losers, or for the most active scrips. */
export interface MarketListRequest {
  /** 1 for gainers or by volume, anything else for losers or by value. */
  BroadcastReqType: number
  SegmentId: number | string
  MarketType: number | string
  Series: string
  MinValue: number | string
  MaxValue: number | string
  NoOfRecords: number | string
}

export const createIndexDetailsRequest = request(
  'createIndexDetailsRequest',
  c.C_S_MSGCODE_INDEX_DETAILS_REQUEST,
  ({ SegmentId }: IndexDetailsRequest) => [session(), field(c.C_S_TAG_MKTSEGID, SegmentId), template()],
)

const range = ({ MinValue, MaxValue }: MarketListRequest) => [
  field(c.C_S_TAG_MINVALUE, MinValue),
  field(c.C_S_TAG_MAXVALUE, MaxValue),
]
const market = ({ SegmentId, MarketType, Series }: MarketListRequest) => [
  field(c.C_S_TAG_MKTSEGID, SegmentId),
  field(c.C_S_TAG_MARKETTYPE, MarketType),
  field(c.C_S_TAG_SERIES, Series),
]

export const createTopGainerRequest = request(
  'createTopGainerRequest',
  c.C_S_MSGCODE_TOPGAINERSLOSERS_REQUEST,
  (wanted: MarketListRequest) => [
    session(),
    field(c.C_S_TAG_BCASTREQTYPE, wanted.BroadcastReqType === 1 ? c.C_S_GAINERS : c.C_S_LOSERS),
    ...market(wanted),
    ...range(wanted),
    field(c.C_S_TAG_NOOFRECORDS, wanted.NoOfRecords),
    template(),
  ],
)

export const createMostActiveRequest = request(
  'createMostActiveRequest',
  c.C_S_MSGCODE_MOSTACTIVE_REQUEST,
  (wanted: MarketListRequest) => [
    session(),
    field(c.C_S_TAG_BCASTREQTYPE, wanted.BroadcastReqType === 1 ? c.C_S_BYVOLUME : c.C_S_BYVALUE),
    ...range(wanted),
    ...market(wanted),
    field(c.C_S_TAG_NOOFRECORDS, wanted.NoOfRecords),
    template(),
  ],
)
