import { randomUUID } from 'node:crypto'

/** Owner of the lists that every client of the tenant sees. */
export const EVERYBODY = 'CHIEF'

export interface Scrip {
  /** The segment's mask. */
  nMarketSegmentId: number
  nToken: number | string
  nSequenceNo: number
  sSettings: string | null
  _deleted?: boolean
}

interface Document {
  id: string
  /** Raised by every change; who changes an older one is refused. */
  _version: number
  _deleted: boolean
  _lastChangedAt: number
  sUserId: string
  sTenantId: string
}

export interface Watchlist extends Document {
  sWatchListName: string
  bIsPrivate: boolean
  bIsDefault: boolean
  sSettings: string | null
  refWatchlistId?: string
  scrips: Scrip[]
}

export interface Preference extends Document {
  sExchange: string | null
  sInAppNotification: string | null
  sNotification: string | null
  sOrder: string | null
  sProfilePicPath: string | null
  sTheme: string | null
}

/** Thrown when a document was changed, or deleted, since the phone read it. */
export class Conflict extends Error {}

/**
 * Documents with versions, stamped with the machine's time whatever the market's clock says: phones ask for what is
 * newer than what they have. Deleted ones stay as a mark, so that other phones hear of it.
 */
class Store<T extends Document> {
  private documents = new Map<string, T>()

  create(content: Omit<T, keyof Document> & Pick<T, 'sUserId' | 'sTenantId'>, id: string = randomUUID()): T {
    const document = { ...content, id, _version: 1, _deleted: false, _lastChangedAt: Date.now() } as T
    this.documents.set(id, document)
    return document
  }

  get(id: string): T | undefined {
    const document = this.documents.get(id)
    return document?._deleted ? undefined : document
  }

  change(id: string, version: number, owner: string, changes: Partial<T>): T {
    const old = this.get(id)
    if (!old || old._version !== version || old.sUserId !== owner) throw new Conflict()
    const document = {
      ...old,
      ...changes,
      id,
      sUserId: owner,
      _version: version + 1,
      _lastChangedAt: Math.max(Date.now(), old._lastChangedAt + 1),
    }
    this.documents.set(id, document)
    return document
  }

  /** What this owner's phone has not seen yet; marks of deleted ones only when it has seen others before. */
  since(owner: string, moment: number): T[] {
    return [...this.documents.values()].filter(
      (document) =>
        document.sUserId === owner && document._lastChangedAt > moment && (moment > 0 || !document._deleted),
    )
  }

  clear(): void {
    this.documents.clear()
  }
}

export const watchlists = new Store<Watchlist>()
export const preferences = new Store<Preference>()
