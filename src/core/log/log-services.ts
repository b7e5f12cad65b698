import { markRaw } from 'vue'
import { clsConstants } from '@/core/constants'
import { HttpService } from '@/core/http'
import { g } from '@/core/state'
import { newAnalyticsRecord, newLogRecord, type AnalyticsRecord, type LogPayload } from './log-record'

const flushEvery = 15_000

/** Reports errors to the gateway's log, one by one, and what the client does in the app, in batches. */
export class LogServicesProvider {
  private queue: AnalyticsRecord[] = []

  constructor() {
    const timer = setInterval(() => void this.CheckAndWritingAnalytics(), flushEvery)
    timer.unref?.() // in Node it would keep a test run alive
  }

  createLogPayload(
    file: string,
    method: string,
    message?: string,
    desc?: string,
    stack?: string,
    labels?: unknown,
    tags?: unknown,
  ): LogPayload {
    return { file, function: method, message, desc, stack, labels, tags }
  }

  /** Never waits and never fails. */
  writeLog(
    tenantId: string,
    type: string,
    reqHeader: Record<string, string> | null | undefined,
    payload: LogPayload,
  ) {
    if (!g.writeLogs) return
    try {
      const record = newLogRecord(tenantId, type, reqHeader, payload)
      // A log that can't be reached is no news for anybody.
      HttpService.postJson(g.VirtualDirectory, 'loggerservice/log', record).catch(() => {})
    } catch (error) {
      console.error('Exception in writing log: ', error)
    }
  }

  writeUserAnalytics(pageName: string, message = '', eventName = '', eventData = '') {
    if (g.writeAnalytics !== 1) return
    this.queue.push(newAnalyticsRecord(pageName, message, eventName, eventData))
  }

  async CheckAndWritingAnalytics() {
    if (!this.queue.length) return
    const records = this.queue
    this.queue = []
    try {
      const path = `${g.AnalyticsService}${g.LocalComId}v1/writetoAnalytics`
      await HttpService.postWithHeaders(g.VirtualDirectory, path, records)
    } catch (error) {
      console.error('Error in analytics writing ', error)
    }
  }
}

g.logManager = markRaw(new LogServicesProvider())

/** Reports a caught error: in which class and method, and what it was. */
export function logError(cls: string, method: string, error: unknown, tenantId = g.ComId) {
  const { message, stack } = error instanceof Error ? error : new Error(describe(error))
  const payload = g.logManager.createLogPayload(cls, method, message, undefined, stack)
  g.logManager.writeLog(tenantId, clsConstants.C_S_LOGTYPE_APPERROR, undefined, payload)
}

/** Failed requests reject with a record, whose `msg` says what happened. */
function describe(error: unknown) {
  const { msg, message } = Object(error) as { msg?: unknown; message?: unknown }
  return String(msg ?? message ?? error)
}
