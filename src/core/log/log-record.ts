import { toRaw } from 'vue'
import { d, g } from '@/core/state'

export interface LogPayload {
  /** The class. */
  file: string
  /** The method. */
  function: string
  message?: string
  desc?: string
  stack?: string
  labels?: unknown
  tags?: unknown
}

export interface LogRecord {
  time: string
  service: { ip: string; port: string; seqNo: number }
  tenantId: string
  type: string
  reqHeader?: Record<string, string>
  payload: LogPayload
}

export interface AnalyticsRecord {
  UId: string
  Dt: string
  PName: string
  EName: string
  EData: string
  UDID: string
  Model: string
  SrNo: string
  Mfc: string
  Pl: string
  PlVr: string
  Lon: string
  Lat: string
  AVr: string
  Pkg: string
  FKey: string
  Msg: string
  PTag: string
  PData: string
}

/** Takes the next sequence number, not reactively: a fault in drawing is logged while drawing, and must not cause it again. */
export function newLogRecord(
  tenantId: string,
  type: string,
  reqHeader: Record<string, string> | null | undefined,
  payload: LogPayload,
): LogRecord {
  const service = { ip: g.URL, port: g.PORT, seqNo: toRaw(g).logSequenceNo++ }
  const headers = reqHeader ? { reqHeader: withoutAuthorization(reqHeader) } : {}
  return withoutTokens({ time: new Date().toISOString(), service, tenantId, type, ...headers, payload })
}

const withoutAuthorization = (headers: Record<string, string>) =>
  Object.fromEntries(Object.entries(headers).filter(([name]) => name.toLowerCase() !== 'authorization'))

/** An address or a reply in an error's text may hold the session's tokens: they must not reach the log. */
function withoutTokens(record: LogRecord): LogRecord {
  const tokens = [g.User.sessionId, g.User.OCToken].filter(Boolean)
  const text = tokens.reduce((json, token) => json.replaceAll(token, '(token)'), JSON.stringify(record))
  return JSON.parse(text) as LogRecord
}

export function newAnalyticsRecord(
  page: string,
  message: string,
  event: string,
  data: string,
): AnalyticsRecord {
  return {
    UId: g.User.userId,
    Dt: localTime(new Date()),
    PName: page,
    EName: event,
    EData: data,
    UDID: d.DeviceUDID,
    Model: d.DeviceModel,
    SrNo: d.DeviceSerialNo,
    Mfc: d.DeviceManufacturer,
    Pl: d.DevicePlatform,
    PlVr: d.DevicePlatformVersion,
    Lon: String(d.GeoLocLongitude ?? ''),
    Lat: String(d.GeoLocLatitude ?? ''),
    AVr: d.AppVersion,
    Pkg: d.AppPackageName,
    FKey: d.fcmRegKey,
    Msg: message,
    PTag: '',
    PData: '',
  }
}

const localTime = (date: Date) => g.dateFormatter.format(date, 'dd/MMM/yyyy HH:mm:ss')
