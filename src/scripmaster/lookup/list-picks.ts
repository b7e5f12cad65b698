import type { ScripRow } from '@/core/database'
import { toastservice } from '@/core/dialogs'
import type { clsScripDetail, WatchlistProfileEntry, WatchlistScripEntry } from '@/core/records'
import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { searchTextOf, searchTextOfScrip } from '@/scrips/public/scrip-names'
import { WatchlistService } from '@/services'
import { keyOfRow } from '@/services/scrips'
import { saveWithProgress, showWatchlists } from '@/watchlist/public/save-progress'
import { tradable } from '@/watchlist/public/tradable'
import type { ScripCollection } from '../public/scrip-collection'
import type { LookupParams } from './lookup-params'
import { refusesPick } from './pick-limit'

/** A scrip of the list as it will be. */
export interface PickedScrip {
  /** The mapped id. */
  MktSegId: number
  Token: number | string
  SeqNo: number
  /** False: it was in the list before. Missing: it has been picked here. */
  isNew?: false
  scrip_info: string
}

const keyOfPick = ({ MktSegId, Token }: PickedScrip) => `${MktSegId}_${Token}`

/** The scrips of a watchlist that is being made or added to. Nothing is stored before `save`. */
export class ListPicks extends Model implements ScripCollection {
  selecteScrips: PickedScrip[] = []
  /** They are in the stored list and shall leave it. */
  deletedScrips: PickedScrip[] = []
  scripIndex = 0
  /** A save has begun, and nothing has been picked since. */
  savingData = false
  readonly question = 'Do you want to save scrip(s) in Watchlist'
  private visit = 0
  /** What the list holds is not known yet: the picks are numbered as if it were empty. */
  private isUnread = false

  constructor(private readonly asked: LookupParams) {
    super()
  }

  get profile() {
    return this.asked.profile as WatchlistProfileEntry | undefined
  }

  get name() {
    return this.asked.name || this.profile?.sWatchListName || ''
  }

  get count() {
    return this.selecteScrips.length
  }

  private get newScrips() {
    return this.selecteScrips.filter((pick) => pick.isNew === undefined)
  }

  get isChanged() {
    return !this.savingData && this.newScrips.length + this.deletedScrips.length > 0
  }

  /** Every visit reads the list anew. What has been picked and un-picked stays: a look at a quote must not cost it. */
  async reload() {
    this.isUnread = this.asked.type === 'UPDATE' && this.profile !== undefined
    if (this.isUnread) await this.readStored().catch(() => {})
  }

  private async readStored() {
    const visit = ++this.visit
    const { nWatchListId, sCreatedBy } = this.profile!
    const stored = await WatchlistService.getWatchlistProfileScrip(nWatchListId, sCreatedBy)
    if (visit !== this.visit) return
    this.isUnread = false
    const saved = savedPicks(stored ?? [])
    const unpicked = new Set(this.deletedScrips.map(keyOfPick))
    this.deletedScrips = saved.filter((pick) => unpicked.has(keyOfPick(pick)))
    this.scripIndex = stored?.length ?? 0
    // Somebody may have been quicker than the list.
    const known = new Set(saved.map(keyOfPick))
    const newer = this.newScrips.filter((pick) => !known.has(keyOfPick(pick)))
    this.selecteScrips = [
      ...saved.filter((pick) => !unpicked.has(keyOfPick(pick))),
      ...newer.map((pick) => ({ ...pick, SeqNo: ++this.scripIndex })),
    ]
  }

  has(row: ScripRow) {
    const key = keyOfRow(row)
    return this.selecteScrips.some((pick) => keyOfPick(pick) === key)
  }

  add(row: ScripRow) {
    this.savingData = false
    if (refusesPick(this.has(row), this.count)) return
    const key = keyOfRow(row)
    const back = this.deletedScrips.find((pick) => keyOfPick(pick) === key)
    this.deletedScrips = this.deletedScrips.filter((pick) => pick !== back)
    this.selecteScrips.push(
      back ?? {
        MktSegId: Number(row.nMarketSegmentId),
        Token: row.nToken,
        SeqNo: ++this.scripIndex,
        scrip_info: searchTextOf(row),
      },
    )
  }

  remove(row: ScripRow) {
    this.savingData = false
    const key = keyOfRow(row)
    const pick = this.selecteScrips.find((one) => keyOfPick(one) === key)
    this.selecteScrips = this.selecteScrips.filter((one) => one !== pick)
    if (pick?.isNew === false) this.deletedScrips.push(pick)
  }

  async save() {
    const isNewList = this.asked.type === 'NEW'
    if (isNewList && !this.count)
      return toastservice.showAtBottom('Add at least one scrip to save your watchlist')
    if (this.savingData || !(this.newScrips.length + this.deletedScrips.length))
      return toastservice.showAtBottom('There is no change in Watchlist!')
    this.savingData = true
    const list = isNewList ? newProfile(this.name) : this.profile!
    const dropped = this.deletedScrips.map((pick) => ({
      ...asEntry(pick),
      nWatchListId: this.profile?.nWatchListId,
    }))
    const isStored = await saveWithProgress(isNewList ? '2' : '4', async () => {
      if (this.isUnread) await this.readStored()
      if (this.isUnread) return false
      const added = (isNewList ? this.selecteScrips : this.newScrips).map(asEntry)
      return WatchlistService.addWatchlistScrip(list, added, dropped)
    })
    // What was picked stays there for another try.
    if (isStored) showWatchlists()
    else this.savingData = false
  }
}

const newProfile = (sWatchListName: string) => ({
  sWatchListName,
  bIsPrivate: true,
  bIsDefault: false,
  sCreatedBy: g.User.APPSyncID,
  nTenantId: g.ComId,
})

const asEntry = ({ MktSegId, Token, SeqNo, scrip_info }: PickedScrip): WatchlistScripEntry => ({
  nMarketSegmentId: MktSegId,
  nToken: Token,
  nSequenceNo: SeqNo,
  sSettings: JSON.stringify({ scrip_info }),
})

const savedPicks = (stored: readonly clsScripDetail[]) =>
  tradable(stored).map((scrip): PickedScrip => ({
    MktSegId: scrip.scripDet.MapMktSegId,
    Token: scrip.scripDet.token,
    SeqNo: stored.indexOf(scrip) + 1,
    isNew: false,
    scrip_info: searchTextOfScrip(scrip),
  }))
