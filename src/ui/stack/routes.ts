import type { Component } from 'vue'

export type Loader = () => Promise<{ default: Component }>

declare const takes: unique symbol

/** A screen that can be opened. `Params` is what it takes. */
export interface Route<Params extends object = object> {
  readonly name: string
  readonly load: Loader
  readonly [takes]?: (params: Params) => void
}

const routes = new Map<string, Route<never>>()

/** Menus and links write "/watchlist" where the app says "watchlist". */
const plain = (name: string) => name.replace(/^\/+|\/+$/g, '')

/**
 * Announces a screen, in its folder's `*.routes.ts`:
 *
 *     export const orderBook = route<{ tab?: 'normal' | 'gtd' }>('orderbook', () => import('./orderbook.page.vue'))
 */
export function route<Params extends object = object>(name: string, load: Loader): Route<Params> {
  const made: Route<Params> = { name: plain(name), load }
  const known = routes.has(made.name)
  if (known) console.error(`Two screens are called "${made.name}".`)
  routes.set(made.name, made)
  return made
}

export const findRoute = (name: string): Route<never> | undefined => routes.get(plain(name))
export const routeNames = () => [...routes.keys()].sort()
