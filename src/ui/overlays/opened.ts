/** Something that lies open above the screens until it is closed, by whom ever. */
export interface Opened<T> {
  shown: Promise<void>
  /** What it was closed with; nothing when it was closed from outside, for example by the back key. */
  result: Promise<T | undefined>
  /** Who closed it: "backdrop" for a tap beside it, "back" for the back key, "screen" or "session". */
  closedBy: Promise<string | undefined>
  /** Resolves when it is out of sight. */
  close(result?: T): Promise<void>
}

interface Overlay {
  present(): Promise<void>
  dismiss(data?: unknown, role?: string): Promise<boolean>
  onDidDismiss(): Promise<{ data?: unknown; role?: string }>
}

/** Ionic gives overlays in three steps: it makes one, shows it, and tells when it has gone. */
export function opened<T>(making: Promise<Overlay>): Opened<T> {
  const shown = making.then((overlay) => overlay.present())
  const gone = making.then((overlay) => overlay.onDidDismiss())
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
