import { SqliteService } from '@/core/database'
import { Screen } from '@/core/screen'
import { g } from '@/core/state'
import { build } from '@/core/state/build'
import { device } from '@/platform/device'
import { appDetails, type DetailRow } from '@/shell/public/broker/app-details'

/** The fields of a record in alphabetical order. */
const rowsOf = (record: object) =>
  Object.entries(record)
    .map(([key, value]): DetailRow => [key, String(value ?? '')])
    .sort(([one], [other]) => one.localeCompare(other))

const randomText = () => Math.random().toString(36).slice(2, 6)

/** How the app is set up on this phone, for developers. */
export class SystemInfoPage extends Screen {
  secret = ''
  secretError = ''
  /** To be typed after the code, so that a keyboard that learns words does not offer the whole secret. */
  randomChar = randomText()
  isOpen = false
  swd: { ExchangeSegment: string; doc_count: number }[] = []
  deviceInfo: DetailRow[] = []
  betteryInfo: DetailRow[] = []
  language = { code: '', tag: '' }

  validateCred() {
    const isRight = build.diagnosticsCode !== '' && this.secret === build.diagnosticsCode + this.randomChar
    this.secret = ''
    if (isRight) {
      this.isOpen = true
      return this.load()
    }
    this.randomChar = randomText()
    this.secretError = 'This is not the secret.'
  }

  /** What the phone does not tell stays empty. */
  private async load() {
    const [counts, info, battery, language] = await Promise.allSettled([
      SqliteService.getSqliteMetrics('SWD'),
      device.info(),
      device.battery(),
      device.language(),
    ])
    if (counts.status === 'fulfilled') this.swd = counts.value ?? []
    if (info.status === 'fulfilled') this.deviceInfo = rowsOf(info.value)
    if (battery.status === 'fulfilled') this.betteryInfo = rowsOf(battery.value)
    if (language.status === 'fulfilled') this.language = language.value
  }

  get application() {
    return appDetails().filter(([label]) => label !== 'Login time')
  }

  get loginTime() {
    return g.User.loginTime ?? ''
  }

  get dbVersion() {
    return g.dbBuildVersion
  }

  get sqliteMode() {
    return g.sqliteMode === 'true'
  }

  /** Searches use the scrip master on the phone, or ask the gateway, until the next start. */
  changeSqliteMode(isOn: boolean) {
    g.sqliteMode = String(isOn)
  }
}
