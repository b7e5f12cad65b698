import { g } from '@/core/state'
import { keyboard } from '@/platform/display/keyboard'
import { phoneKind } from '@/platform/runtime'

let isViewPortSet = false

/** Publishes the keyboard's opening and closing on the bus. `isKeyBoardOpen` is true in both handlers. */
export function setKeyboardListner() {
  keyboard.onShow(() => {
    g.isKeyBoardOpen = true
    g.pubsub.publish('KEYBOARDSHOW')
  })
  keyboard.onHide(() => {
    g.pubsub.publish('KEYBOARDHIDE')
    g.isKeyBoardOpen = false
    if (phoneKind !== 'android' || isViewPortSet) return
    isViewPortSet = true
    setTimeout(pinViewport, 300)
  })
  addEventListener('resize', makeRoom)
}

/** A form's footer must not cover the field that is written in while the keyboard takes half of the page. */
function makeRoom() {
  // A media query would not notice it once the viewport is pinned.
  document.body.classList.toggle('is-low', innerHeight < 430)
  if (g.isKeyBoardOpen) document.activeElement?.scrollIntoView({ block: 'nearest' })
}

/** Keeps the page at its full height when the keyboard of an Android phone comes again. */
function pinViewport() {
  const size = `height=${innerHeight}, width=${innerWidth}`
  // Without the last value the page would end at the phone's bars, and leave their space a second time.
  const scale =
    'initial-scale=1.0, minimum-scale=1.0, maximum-scale=1.0, user-scalable=no, viewport-fit=cover'
  document.querySelector('meta[name=viewport]')?.setAttribute('content', `${size}, ${scale}`)
}
