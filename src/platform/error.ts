/** What went wrong, in the few kinds that callers tell apart. */
export type PlatformErrorKind =
  | 'offline' // the server could not be reached
  | 'timeout' // no answer in time
  | 'aborted' // called off by the caller or by the user
  | 'refused' // the user or the system did not allow it
  | 'missing' // this phone does not offer the service, or the thing asked for is not there
  | 'full' // no room left on the phone
  | 'unreadable' // something came, but not what was promised
  | 'failed' // everything else

/** The one error that leaves this folder, whichever plugin or browser service failed. */
export class PlatformError extends Error {
  override readonly name = 'PlatformError'

  constructor(
    readonly kind: PlatformErrorKind,
    message: string,
    options?: ErrorOptions,
  ) {
    super(message, options)
  }

  static from(cause: unknown): PlatformError {
    if (cause instanceof PlatformError) return cause
    const { name = '', code = '', message = '' } = Object(cause) as Record<string, unknown>
    const text = String(message || (typeof cause === 'string' ? cause : '') || name || 'Unknown failure')
    return new PlatformError(kindOf(`${String(name)} ${String(code)}`, text), text, { cause })
  }
}

/** Names and codes of browsers and plugins first, then the words that plugins without codes use. */
const kinds: [names: RegExp, words: RegExp, kind: PlatformErrorKind][] = [
  [/AbortError/, /\bcancell?ed|\baborted\b/i, 'aborted'],
  [/TimeoutError/, /timed? ?out/i, 'timeout'],
  [/NotAllowedError|SecurityError/, /\bdenied\b|not allowed|permission/i, 'refused'],
  [/UNIMPLEMENTED|UNAVAILABLE|NotSupportedError|NotFoundError/, /not implemented|not available/i, 'missing'],
  [/QuotaExceededError/, /quota|disk (is )?full|no space/i, 'full'],
]

function kindOf(names: string, text: string): PlatformErrorKind {
  const found = kinds.find(([name]) => name.test(names)) ?? kinds.find(([, words]) => words.test(text))
  return found ? found[2] : 'failed'
}
