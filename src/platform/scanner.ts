import { askInPanel } from './simulated-panel'
import { onSignal, simulated } from './simulated-device'
import { plugin, pluginEvent } from './plugin'
import { onPhone } from './runtime'

/** A running scan. The camera's picture is behind the page, which must be transparent where it should show. */
export interface Scan {
  /** The text of the first QR code, or undefined when the scan was stopped. */
  text: Promise<string | undefined>
  stop(): void
}

export interface Scanner {
  /** The app may use the camera. A user who has never been asked is asked now. */
  allowed(): Promise<boolean>
  /** Looks for one QR code. However it ends, the camera is switched off. */
  scan(): Scan
}

const load = () => import('@capacitor-mlkit/barcode-scanning')

const phoneScanner: Scanner = {
  allowed: () =>
    plugin(load, async ({ BarcodeScanner }) => {
      const { camera } = await BarcodeScanner.checkPermissions()
      if (!camera.startsWith('prompt')) return camera === 'granted'
      return (await BarcodeScanner.requestPermissions()).camera === 'granted'
    }),
  scan() {
    let stop = () => {}
    const found = new Promise<string | undefined>((resolve) => {
      const unsubscribe = pluginEvent(load, ({ BarcodeScanner }) =>
        BarcodeScanner.addListener('barcodesScanned', ({ barcodes }) => settle(barcodes[0]?.rawValue)),
      )
      const settle = (text?: string) => {
        unsubscribe()
        resolve(text)
      }
      stop = settle
    })
    const started = plugin(load, ({ BarcodeScanner, BarcodeFormat }) =>
      BarcodeScanner.startScan({ formats: [BarcodeFormat.QrCode] }),
    )
    // A scan that is still starting can only be stopped afterwards.
    const switchOff = () =>
      started
        .then(() => plugin(load, ({ BarcodeScanner }) => BarcodeScanner.stopScan()))
        .catch(() => undefined)
    const failed = started.then(() => new Promise<never>(() => {}))
    const end = () => {
      stop()
      return switchOff()
    }
    return { text: Promise.race([found, failed]).finally(end), stop: () => stop() }
  },
}

/** The simulated camera sees `phone.scan('…')` and what is written into its dialog. */
const simulatedScanner: Scanner = {
  allowed: async () => simulated.allowsCamera,
  scan() {
    const field = document.createElement('input')
    field.setAttribute('aria-label', 'Code')
    const panel = askInPanel('Camera', 'Write the text of the QR code.', { scan: 'Scan' }, field)
    simulated.isCameraOn = true
    const text = new Promise<string | undefined>((resolve) => {
      const unsubscribe = onSignal('code', (code) => {
        resolve(code)
        panel.close()
      })
      void panel.answer.then((answer) => {
        unsubscribe()
        simulated.isCameraOn = false
        resolve(answer && field.value)
      })
    })
    return { text, stop: panel.close }
  },
}

export const scanner: Scanner = onPhone ? phoneScanner : simulatedScanner
