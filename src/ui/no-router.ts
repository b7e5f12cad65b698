/** Ionic's Vue package asks `vue-router` for these names. The screen stack is our own, so nothing provides them. */
import type { InjectionKey } from 'vue'

export const routeLocationKey: InjectionKey<undefined> = Symbol('no route location')
export const matchedRouteKey: InjectionKey<undefined> = Symbol('no matched route')
export const useRoute = () => undefined
