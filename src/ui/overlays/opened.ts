import { revealScreenAfterLastOverlay } from './presented'

/** A handle on an open overlay. */
export interface Opened<T> {
  shown: Promise<void>
  /** The value it was closed with; undefined when it was closed from outside, for example by the back key. */
  result: Promise<T | undefined>
  /** What closed it: "backdrop" for a tap outside, "back" for the back key, "screen" or "session". */
  closedBy: Promise<string | undefined>
  /** Resolves when it is out of sight. */
  close(result?: T): Promise<void>
}

export interface Overlay {
  present(): Promise<void>
  dismiss(data?: unknown, role?: string): Promise<boolean>
  onDidDismiss(): Promise<{ data?: unknown; role?: string }>
}

/** Presents an overlay that Ionic is creating, and returns its handle. */
export function opened<T>(making: Promise<Overlay>): Opened<T> {
  const shown = making.then((overlay) => overlay.present())
  const gone = making.then((overlay) => overlay.onDidDismiss()).finally(revealScreenAfterLastOverlay)
  return {
    shown,
    result: gone.then(({ data }) => data as T | undefined),
    closedBy: gone.then(({ role }) => role),
    async close(result) {
      await shown
      await (await making).dismiss(result)
    },
  }
}
