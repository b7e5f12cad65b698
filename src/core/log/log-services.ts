import type { LogPayload } from './log-record'

/** Reports errors to the gateway's log and collects usage records. */
export class LogServicesProvider {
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

  writeLog(
    _tenantId: string,
    _type: string,
    _reqHeader: Record<string, string> | undefined,
    _payload: LogPayload,
  ) {}

  writeUserAnalytics(_pageName: string, _message = '', _eventName = '', _eventData = '') {}
}
