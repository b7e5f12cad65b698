import type { Component } from 'vue'

export type Loader = () => Promise<{ default: Component }>

/**
 * Every screen's name and the parameters it takes. Each folder adds its own in its `*.routes.ts`:
 *
 *     declare module '@/ui/stack/routes' {
 *       interface Screens {
 *         orderbook: { tab?: 'normal' | 'gtd' }
 *       }
 *     }
 *     route('orderbook', () => import('./orderbook.page.vue'))
 */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type -- filled by the screen folders
export interface Screens {}

export type ScreenName = keyof Screens

/** The parameters of a screen that takes none. */
export type NoParams = Record<string, never>

/** The screen shows what its opener hands over, so that a menu, a link or a push message can't open it by name. */
type Kind = 'needsRecord'
/** A screen with a required parameter must be registered as such. */
type KindOf<Name extends ScreenName> =
  Record<never, never> extends Screens[Name] ? [kind?: Kind] : [kind: Kind]

interface Route {
  readonly name: string
  readonly load: Loader
  readonly kind?: Kind
}

const routes = new Map<string, Route>()

/** Menus and links write "/watchlist" where the app says "watchlist". */
const withoutSlashes = (name: string) => name.replace(/^\/+|\/+$/g, '')

/** Registers a screen. Its code is loaded when it is first opened. */
export function route<Name extends ScreenName>(name: Name, load: Loader, ...[kind]: KindOf<Name>) {
  if (routes.has(name)) console.error(`Two screens are called "${name}".`)
  routes.set(name, { name, load, kind })
}

export const findRoute = (name: string) => routes.get(withoutSlashes(name))
export const routeNames = () => [...routes.keys()].sort()
