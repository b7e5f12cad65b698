import { ask } from './moves'
import type { Route } from './routes'

type Params<P extends object> = object extends P ? [params?: P] : [params: P]

/** Opens a screen above the one in view. A route takes its parameters; a name, as menus and links give it, any. */
export function go<P extends object>(to: Route<P>, ...params: Params<P>): void
export function go(to: string, params?: object): void
export function go(to: string | Route<never>, params: object = {}) {
  ask({ kind: 'go', to, params })
}

/** Opens a screen as the only one: all others are destroyed. */
export function root<P extends object>(to: Route<P>, ...params: Params<P>): void
export function root(to: string, params?: object): void
export function root(to: string | Route<never>, params: object = {}) {
  ask({ kind: 'root', to, params })
}

/** Opens a screen in the place of the one in view. */
export function replace<P extends object>(to: Route<P>, ...params: Params<P>): void
export function replace(to: string, params?: object): void
export function replace(to: string | Route<never>, params: object = {}) {
  ask({ kind: 'replace', to, params })
}

/** Closes the screen in view, or several; the last one stays. */
export function back(steps = 1) {
  ask({ kind: 'back', steps })
}

export { listenToBrowserBack, onBackAtRoot, pressBack, tapBack } from './back'
export { entryKey, useParams, type Entry } from './entry'
export { later } from './later'
export { current, depth, isMoving, settled, trouble } from './moves'
export { findRoute, route, routeNames, type Route } from './routes'
export { default as Outlet } from './outlet'
