import { getCurrentInstance } from 'vue'

/** A caught failure: where it happened, and what was thrown. */
export interface Fault {
  cls: string
  method: string
  error: unknown
}

/** Start-up connects `report` to the remote log. */
export const faults = {
  report({ cls, method, error }: Fault) {
    console.error(`[${cls}.${method}]`, error)
  },
}

const reportedObjects = new WeakSet<object>()
/** A thrown text has no identity, so the same text within a second counts as the same failure. */
let reportedValue: { error: unknown; at: number } | undefined

function isReported(error: unknown) {
  if (error && typeof error === 'object') return reportedObjects.has(error)
  return !!reportedValue && reportedValue.error === error && Date.now() - reportedValue.at < 1000
}

/** Reports a failure where it is caught first, and not again in each caller that it passes through. */
export function reportOnce(fault: Fault) {
  const { error } = fault
  if (isReported(error)) return
  if (error && typeof error === 'object') reportedObjects.add(error)
  else reportedValue = { error, at: Date.now() }
  faults.report(fault)
}

/**
 * A guarded method may be called by code that catches nothing, such as a DOM listener or a plugin's callback. Its
 * failure has been reported by then, so it does not count as uncaught. Called once, at start-up.
 */
export function silenceReportedFaults(target: Pick<Window, 'addEventListener'>) {
  target.addEventListener('error', (event) => isReported(event.error) && event.preventDefault())
  target.addEventListener('unhandledrejection', (event) => isReported(event.reason) && event.preventDefault())
}

/**
 * Returns the result of `work`, or `neutral` when it throws or rejects; the failure is reported. The neutral value
 * must not look like a success.
 *
 *     safely('clsExchManager', 'getOrderType', 0, () => …)
 */
export function safely<T>(cls: string, method: string, neutral: T, work: () => Promise<T>): Promise<T>
export function safely<T>(cls: string, method: string, neutral: T, work: () => T): T
export function safely<T>(cls: string, method: string, neutral: T, work: () => T | Promise<T>) {
  const failed = (error: unknown) => {
    reportOnce({ cls, method, error })
    return neutral
  }
  try {
    const result = work()
    return result instanceof Promise ? result.catch(failed) : result
  } catch (error) {
    return failed(error)
  }
}

type Method = (this: unknown, ...args: unknown[]) => unknown

const guardedPrototypes = new WeakSet<object>()
/** The number of guarded methods on the call stack. */
let depth = 0

/**
 * Wraps every method of a class, once. A method that fails reports it and then fails towards its caller like any
 * function, so no caller can take a failure for a result. A promise that nobody awaits (`void this.load()`) raises no
 * unhandled rejection.
 *
 * The one exception is a synchronous call by a view during its setup or rendering: it returns undefined, so that one value that
 * cannot be formatted does not blank the whole screen.
 */
export function guardMethods(prototype: object) {
  if (guardedPrototypes.has(prototype)) return
  guardedPrototypes.add(prototype)
  const cls = prototype.constructor.name
  for (const [name, property] of Object.entries(Object.getOwnPropertyDescriptors(prototype))) {
    if (name === 'constructor' || typeof property.value !== 'function') continue
    Object.defineProperty(prototype, name, {
      ...property,
      value: guarded(cls, name, property.value as Method),
    })
  }
}

function guarded(cls: string, name: string, method: Method): Method {
  const report = (error: unknown) => reportOnce({ cls, method: name, error })
  return function (...args) {
    depth++
    try {
      const result = method.apply(this, args)
      // This also marks the rejection as handled; the caller still gets the original promise.
      if (result instanceof Promise) result.catch(report)
      return result
    } catch (error) {
      report(error)
      if (depth === 1 && getCurrentInstance()) return undefined
      throw error
    } finally {
      depth--
    }
  }
}
