import { ask } from './moves'
import type { ScreenName, Screens } from './routes'

/** The parameters that suit every screen that `Name` may be. `Screens[Name]` would accept those of any one of them. */
type ParamsForAll<Name extends ScreenName> = {
  [One in Name]: (params: Screens[One]) => void
}[Name] extends (params: infer Params extends object) => void
  ? Params
  : never

/** A screen's parameters as arguments: they can be left out when none of them is required. */
export type ParamsOf<Name extends ScreenName> =
  Record<never, never> extends ParamsForAll<Name>
    ? [params?: ParamsForAll<Name>]
    : [params: ParamsForAll<Name>]

/** Opens a screen above the current one. */
export function go<Name extends ScreenName>(to: Name, ...[params]: ParamsOf<Name>) {
  ask({ kind: 'go', to, params: params ?? {} })
}

/** Opens a screen as the only one: all others are destroyed. */
export function root<Name extends ScreenName>(to: Name, ...[params]: ParamsOf<Name>) {
  ask({ kind: 'root', to, params: params ?? {} })
}

/** Opens a screen in place of the current one. */
export function replace<Name extends ScreenName>(to: Name, ...[params]: ParamsOf<Name>) {
  ask({ kind: 'replace', to, params: params ?? {} })
}

/**
 * Goes back to the topmost screen of that name, which keeps its state and its old parameters. When the stack has none,
 * opens one above the current screen.
 */
export function backTo<Name extends ScreenName>(to: Name, ...[params]: ParamsOf<Name>) {
  ask({ kind: 'backTo', to, params: params ?? {} })
}

/**
 * `go` for names that come from outside: menus, links, push messages. An unknown name opens a page that says so, and so
 * does that of a screen that needs a record.
 */
export function goByName(name: string) {
  ask({ kind: 'go', to: name, params: {}, isByName: true })
}

/** Closes the current screen, or several; the last one stays. */
export function back(steps = 1) {
  ask({ kind: 'back', steps })
}

export { listenToBrowserBack, onBackAtRoot, pressBack, tapBack } from './back'
export { entryKey, useParams, type Entry } from './entry'
export { closeSheetsWhenCovered, current, depth, isMoving, settled, trouble, whileInFront } from './moves'
export { findRoute, route, routeNames, type NoParams, type ScreenName, type Screens } from './routes'
export { default as Outlet } from './outlet'
export { swipeEnded } from './swipe'
