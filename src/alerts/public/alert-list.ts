import { computed, markRaw } from 'vue'
import { forgetAlerts, reloadAlerts, storedAlerts } from '@/account/stored-alerts'
import { logError } from '@/core/log'
import type { clsScripDetail } from '@/core/records'
import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { AlertEngineService } from '@/services/alerts'
import type { AlertRequest, ScripAlert } from '@/services/records'
import { keyOfRow, keyOfScrip, lookUpScrips } from '@/services/scrips'
import type { Loaded, Option } from '@/ui/components'
import { alertRow, type AlertRow } from './alert-rows'

export type AlertPart = 'PENDING' | 'TRIGGERED'

const rowOfScrip = ({ condition }: ScripAlert) => {
  const { marketsegment, token } = condition[0]!.operand1
  return { nMarketSegmentId: marketsegment, nToken: token }
}

/** Without a scrip there is nothing to show. */
const namesScrip = ({ condition: [watched] }: ScripAlert) =>
  Boolean(watched?.operand1.marketsegment && watched.operand1.token)

/** What the engine needs to delete an alert; the app's other fields of the record stay here. */
function recordToDelete({
  condition,
  data,
  expiration,
  createDate,
  serverAlertId,
}: ScripAlert): AlertRequest {
  const { operand1, operand2, operator } = condition[0]!
  return { condition: [{ operand1, operand2, operator }], data, expiration, createDate, serverAlertId }
}

/**
 * The user's price alerts, for any screen that lists them:
 *
 *     readonly alerts = new AlertList()                    // all of them
 *     readonly alerts = new AlertList(() => this.scrip)    // those on one scrip
 *
 *     onWillEnter() { void this.alerts.load() }
 *     this.quotes.want('touchline', (this.alerts.pending.data ?? []).map(({ key }) => key))
 *
 *     <WhenLoaded v-slot="{ data }" :value="page.alerts.pending" empty="…" @retry="page.alerts.load">
 *       <AlertCard v-for="row in data" :key="row.id" :row="row" :tick="page.quotes.tick(row.key)" … />
 *
 * All lists share one set of records, so what is deleted on one screen is gone on every other. `RemoveAlerts` asks
 * before it deletes; `editAlert` opens the form.
 */
export class AlertList extends Model {
  private state: Loaded<true> = { state: 'loading' }
  /** By `keyOfScrip`; null for those that the scrip master doesn't have. */
  private scrips: ReadonlyMap<string, clsScripDetail | null> = markRaw(new Map<string, null>())
  private turn = 0
  private readonly made = markRaw({ rows: computed(() => this.makeRows()) })

  constructor(private readonly scripOnShow?: () => clsScripDetail | undefined) {
    super()
  }

  /** Every alert in the order received, also those whose scrip is gone. */
  get rows() {
    return this.withState(this.made.rows.value)
  }

  /** What has not fired yet, the newest first. */
  get pending() {
    return this.withState(this.known.filter(({ isTriggered }) => !isTriggered))
  }

  /** What has fired, the newest first. */
  get triggered() {
    return this.withState(this.known.filter(({ isTriggered }) => isTriggered))
  }

  /** To choose between the two. Without a count while there is none: an alert that could not be loaded still fires. */
  get parts(): Option<AlertPart>[] {
    const text = (name: string, { data }: Loaded<readonly AlertRow[]>) =>
      data ? `${name}(${data.length})` : name
    return [
      { value: 'PENDING', text: text('Pending', this.pending) },
      { value: 'TRIGGERED', text: text('Triggered', this.triggered) },
    ]
  }

  /** Never rejects; `rows`, `pending` and `triggered` tell how it went. */
  async load() {
    const turn = ++this.turn
    const finish = (state: Loaded<true>) => {
      if (turn === this.turn) this.state = state
    }
    if (g.User.isGuestUser) return finish({ state: 'ready', data: true })
    this.state = { state: 'loading' }
    try {
      await reloadAlerts()
    } catch (error) {
      logError('AlertList', 'load', error)
      return finish({ state: 'failed', reason: 'Your alerts could not be loaded.' })
    }
    try {
      const readable = storedAlerts().filter(namesScrip)
      if (storedAlerts().length && !readable.length)
        return finish({ state: 'failed', reason: 'Your alerts could not be loaded.' })
      const rows = readable.map(rowOfScrip)
      const found = new Map((await lookUpScrips(rows)).map((scrip) => [keyOfScrip(scrip), scrip]))
      if (turn !== this.turn) return
      this.scrips = markRaw(new Map(rows.map(keyOfRow).map((key) => [key, found.get(key) ?? null])))
      finish({ state: 'ready', data: true })
    } catch (error) {
      logError('AlertList', 'lookUpScrips', error)
      finish({ state: 'failed', reason: 'Unable to get scrip details.' })
    }
  }

  /**
   * Deletes alerts. Resolves with true only when they are known to be gone: after a failed request the engine's list
   * tells, because only the reply may have been lost.
   */
  remove(rows: readonly AlertRow[]) {
    const data = rows.map(({ alert }) => recordToDelete(alert))
    return this.send(rows, () => AlertEngineService.deleteAllAlert({ data }))
  }

  /** The same for one alert, by its id. */
  removeOne(row: AlertRow) {
    return this.send([row], () => AlertEngineService.deleteAlert(row.id))
  }

  private async send(rows: readonly AlertRow[], request: () => Promise<{ status?: unknown }>) {
    if (!rows.every(({ id }) => id)) return false
    try {
      if ((await request()).status !== 'success') return false
    } catch (error) {
      logError('AlertList', 'remove', error)
      await this.load()
      const left = new Set(storedAlerts().map(({ serverAlertId }) => String(serverAlertId)))
      return this.state.state === 'ready' && !rows.some(({ id }) => left.has(id))
    }
    forgetAlerts(rows.map(({ id }) => id))
    // An earlier attempt may have failed together with the load after it.
    if (this.state.state !== 'ready') void this.load()
    return true
  }

  private get known() {
    return this.made.rows.value
      .filter(({ scrip }) => scrip)
      .sort((one, other) => other.createdAt - one.createdAt)
  }

  private makeRows() {
    const scrip = this.scripOnShow?.()
    const wanted = scrip && keyOfScrip(scrip)
    return storedAlerts()
      .filter((alert) => namesScrip(alert) && (!this.scripOnShow || keyOfRow(rowOfScrip(alert)) === wanted))
      .map((alert) => alertRow(alert, this.scrips.get(keyOfRow(rowOfScrip(alert)))))
  }

  /** Before a successful load there is no count: an empty list would read as "none". */
  private withState(data: readonly AlertRow[]): Loaded<readonly AlertRow[]> {
    if (this.state.state === 'ready') return { state: 'ready', data }
    return { ...this.state, data: data.length ? data : undefined }
  }
}
