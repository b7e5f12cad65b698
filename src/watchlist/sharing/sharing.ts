import { toastservice } from '@/core/dialogs'
import { logError } from '@/core/log'
import { Model } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { startCartFrom } from '@/ordercart/public/open-cart'
import { PlatformError } from '@/platform/error'
import { files } from '@/platform/files/files'
import { share, type Shared } from '@/platform/files/share'
import { tryAgain } from '../public/save-progress'
import type { WatchlistPage } from '../screen/watchlist.page'

/** Hands the shown list on: as a file, as a link, or as an order cart. */
export class WatchlistSharing extends Model {
  /** The choice of a way to share. */
  showPDF = false

  constructor(private readonly page: WatchlistPage) {
    super()
  }

  showPDFMenu() {
    this.page.sheets.showContext = false
    this.showPDF = !this.showPDF
  }

  /** Guests have no name. */
  private get sharer() {
    return (g.User.userName || g.User.userId).toUpperCase()
  }

  // The PDF and spreadsheet libraries are large, so they load with the first export.

  shareWatchlistPDF() {
    return this.send('shareWatchlistPDF', async () => {
      const [{ listAsPdf }, { renderText }] = await Promise.all([
        import('./list-as-pdf'),
        import('./render-text'),
      ])
      const { selProfileName, filterWatchlistScripts } = this.page
      return this.fileWrite(
        listAsPdf(g.User.userName || g.User.userId, selProfileName, filterWatchlistScripts, renderText),
        'pdf',
      )
    })
  }

  createExcelFromWatchList() {
    return this.send('createExcelFromWatchList', async () => {
      const { listAsWorkbook } = await import('./list-as-workbook')
      const { selProfileName, filterWatchlistScripts } = this.page
      return this.fileWrite(await listAsWorkbook(selProfileName, filterWatchlistScripts), 'xlsx')
    })
  }

  private async fileWrite(bytes: Uint8Array<ArrayBuffer>, extension: string): Promise<Shared> {
    const name = `${this.sharer.replace(/[^\p{L}\p{M}\p{N}]/gu, '_')}_WATCHLIST.${extension}`
    const text = `${g.ApplicationName} New Trading Application`
    return { title: text, text, url: await files.write('cache', name, bytes) }
  }

  /** A link needs a list on the gateway: guests' lists are on their phones, and the built-in ones nowhere. */
  get canLink() {
    return !g.User.isGuestUser && Boolean(this.page.selProfile?.sCreatedBy)
  }

  shareWithFriends() {
    return this.send('shareWithFriends', async () => {
      const { linkTo } = await import('./shared-link')
      const greeting = settings.watchlistSharing?.shareText || 'Hi there! Have a look at my Watchlist on '
      const text = `${greeting}${g.ApplicationName} .`
      return { title: text, text, url: linkTo(this.page.selProfile!, this.sharer) }
    })
  }

  /** Leaving the phone's share sheet is no failure. */
  private async send(method: string, make: () => Promise<Shared>) {
    this.showPDF = false
    try {
      await share(await make())
    } catch (error) {
      if (error instanceof PlatformError && error.kind === 'aborted') return
      logError('WatchlistPage', method, error)
      toastservice.showAtBottom(tryAgain)
    }
  }

  /** The button below the last row. */
  chooseScripOrdercart() {
    startCartFrom(this.page.filterWatchlistScripts)
  }
}
