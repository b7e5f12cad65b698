import type { CapacitorBarcodeScannerPlugin } from '@capacitor/barcode-scanner'
import type { PlatformError } from '../error'
import { nativePart, plugin } from '../plugin'
import { onPhone } from '../runtime'
import { onSignal, simulated } from '../simulated/simulated-device'
import { askInPanel } from '../simulated/simulated-panel'

/** A running scan. On a phone, the camera's picture covers the app. */
export interface Scan {
  /** The text of the first QR code, or undefined when the scan was stopped or the user closed the camera. */
  text: Promise<string | undefined>
  stop(): void
}

export interface Scanner {
  /** The app may use the camera. The system asks the user if it has to. */
  allowed(): Promise<boolean>
  /** Looks for one QR code. The camera shows the prompt. */
  scan(prompt: string): Scan
}

const load = nativePart<'CapacitorBarcodeScanner', CapacitorBarcodeScannerPlugin>('CapacitorBarcodeScanner')
/** The plugin's numbers for QR codes, the camera at the back, and a picture that turns with the phone. */
const look = { hint: 0, cameraDirection: 1, scanOrientation: 3, scanButton: false, scanText: ' ' }

const phoneScanner: Scanner = {
  // The scanner can't tell, but the camera's plugin asks for the same permission. On Android Capacitor calls it denied
  // even if the user has only left the question, so the system decides each time whether to show it.
  allowed: () =>
    plugin(
      () => import('@capacitor/camera'),
      async ({ Camera }) =>
        (await Camera.requestPermissions({ permissions: ['camera'] })).camera === 'granted',
    ),
  scan(prompt) {
    let stop = () => {}
    const stopped = new Promise<undefined>((resolve) => (stop = () => resolve(undefined)))
    const found = plugin(load, async ({ CapacitorBarcodeScanner }) => {
      const { ScanResult } = await CapacitorBarcodeScanner.scanBarcode({ ...look, scanInstructions: prompt })
      return ScanResult
    }).catch((error: PlatformError) => {
      if (error.kind === 'aborted') return undefined
      throw error
    })
    return { text: Promise.race([found, stopped]), stop }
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
