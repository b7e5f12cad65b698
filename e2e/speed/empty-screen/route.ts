import { go, route, settled, type NoParams } from '@/ui/stack'

declare module '@/ui/stack/routes' {
  interface Screens {
    'empty-screen': NoParams
  }
}
route('empty-screen', () => import('./empty.page.vue'))

const bench = {
  settled,
  /** Puts a button over the current screen that opens the empty screen, and then removes itself. */
  addButton() {
    const button = Object.assign(document.createElement('button'), { id: 'open-empty-screen' })
    button.style.cssText = 'position: fixed; inset: 50% auto auto 50%; z-index: 99999; padding: 24px'
    button.onclick = () => {
      button.remove()
      go('empty-screen')
    }
    document.body.append(button)
  },
}

declare global {
  interface Window {
    /** Only in the build of `npm run bench`. */
    bench: typeof bench
  }
}
window.bench = bench
