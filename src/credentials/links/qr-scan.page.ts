/*
 * Scans a QR code with the camera and sends its text to the server. An accepted code leads back to
 * the previous screen, a refused one to another scan a second later. The user may leave during any
 * of the waits, so startScan checks isAway after each of them.
 */
import { ParamService } from '@/core/browser'
import { toastservice } from '@/core/dialogs'
import { AnalyticsService, logError } from '@/core/log'
import { Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { scanner, type Scan } from '@/platform/senses/scanner'
import { RestApiService } from '@/services/authentication'
import { back } from '@/ui/stack'

/** Logs the user in on the web trading site, whose login page shows a QR code. */
export class QrScanPage extends Screen {
  hdrName = ParamService.dynamicMenu?.displayName || 'Scan QR Code'
  readonly hint = 'Scan below QR code to login on Loriel web'
  private scan?: Scan

  get lorielUrl() {
    return settings.qrLogin?.url ?? ''
  }

  onCreate() {
    AnalyticsService.setVisitedScreen('QR SCAN', 'QR_SCAN')
    // The title was read when the fields were initialised. Left in place, this shared entry would
    // also name the next screen that reads it.
    delete ParamService.dynamicMenu
  }

  onDidEnter() {
    this.after(500, this.startScan)
  }

  onWillLeave() {
    this.scan?.stop()
  }

  private async startScan() {
    // A failed permission request counts as a refusal.
    const isAllowed = await scanner.allowed().catch(() => false)
    // The user may have gone back while being asked.
    if (this.lifespan.isAway) return
    if (!isAllowed) return back()
    const code = await this.scanOnce()
    if (this.lifespan.isAway) return
    // The user has closed the camera, which on a phone covers this screen.
    if (!code) return back()
    const isAccepted = await validate(code)
    if (this.lifespan.isAway) return
    if (isAccepted) {
      toastservice.showAtBottom('You have successfully logged in to loriel .')
      return back()
    }
    toastservice.showAtBottom(settings.qrLogin?.errorText || 'Unable to login, Invalid QR Code.')
    this.after(1000, this.startScan)
  }

  private async scanOnce() {
    try {
      this.scan = scanner.scan(this.hint)
      return await this.scan.text
    } catch (error) {
      logError('QrScanPage', 'startScan', error)
      return undefined
    } finally {
      // Cleared after each scan, so onWillLeave stops only one that is still running.
      this.scan = undefined
    }
  }
}

/**
 * A failed request counts as a refused code, so startScan shows the error and scans again.
 */
const validate = (qrCodeToken: string) =>
  RestApiService.getQRValidateResponse({ qrCodeToken }).then(
    ({ status }) => status !== 'error',
    () => false,
  )
