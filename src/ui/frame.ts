import { shallowReactive, type Component } from 'vue'

/** The places around the screens. The shell fills them; a place without a component takes no room. */
export const frame = shallowReactive<{
  /** The panel that slides in from the left (`menuController` of Ionic opens and closes it). */
  sideMenu?: Component
  /** Below the screens. */
  foot?: Component
  /** Lives as long as the app and shows nothing, or something above everything. */
  background?: Component
}>({})
