/** A failure that the guard has caught: where it happened, and what was thrown. */
export interface Fault {
  cls: string
  method: string
  error: unknown
}

/** Start-up puts the remote log behind `report`. */
export const faults = {
  report({ cls, method, error }: Fault) {
    console.error(`[${cls}.${method}]`, error)
  },
}

/**
 * Runs `work` and gives its answer, or `neutral` when it throws or rejects; the failure is reported.
 *
 *     safely('clsExchManager', 'getOrderType', 0, () => …)
 */
export function safely<T>(cls: string, method: string, neutral: T, work: () => Promise<T>): Promise<T>
export function safely<T>(cls: string, method: string, neutral: T, work: () => T): T
export function safely<T>(cls: string, method: string, neutral: T, work: () => T | Promise<T>) {
  const failed = (error: unknown) => {
    faults.report({ cls, method, error })
    return neutral
  }
  try {
    const answer = work()
    return answer instanceof Promise ? answer.catch(failed) : answer
  } catch (error) {
    return failed(error)
  }
}

type Method = (this: unknown, ...args: unknown[]) => unknown

const guarded = new WeakSet<object>()

/** Wraps every method of a class, once: one that fails reports it and answers nothing. */
export function guardMethods(prototype: object) {
  if (guarded.has(prototype)) return
  guarded.add(prototype)
  const cls = prototype.constructor.name
  for (const [name, property] of Object.entries(Object.getOwnPropertyDescriptors(prototype))) {
    if (name === 'constructor' || typeof property.value !== 'function') continue
    const method = property.value as Method
    const value: Method = function (...args) {
      return safely(cls, name, undefined, () => method.apply(this, args))
    }
    Object.defineProperty(prototype, name, { ...property, value })
  }
}
