import { go, replace, root, type ParamsOf, type ScreenName } from '@/ui/stack'
import { ParamService } from './param-service'

/** The screen for which `ParamService.myParam` was filled. */
let addressee: ScreenName | undefined

/**
 * The typed way to a screen that takes a record in `ParamService.myParam`. Declare it once, beside the screen's route:
 *
 *     export const quoteScreen = handover<'scripinfo', clsScripDetail>('scripinfo')
 *     quoteScreen.go(scrip)                       // the caller
 *     readonly scrip = quoteScreen.take()         // the screen, as a field
 */
export function handover<Name extends ScreenName, Value>(name: Name) {
  function put(record: Value) {
    ParamService.myParam = record
    addressee = name
  }
  return {
    /** Leaves a record without moving, for a screen that is about to be returned to. */
    put,
    go(record: Value, ...params: ParamsOf<Name>) {
      put(record)
      go(name, ...params)
    },
    root(record: Value, ...params: ParamsOf<Name>) {
      put(record)
      root(name, ...params)
    },
    replace(record: Value, ...params: ParamsOf<Name>) {
      put(record)
      replace(name, ...params)
    },
    /**
     * Returns the record and removes it. Returns undefined when none was left for this screen, as when a menu opens it
     * by name, so a screen never reads another screen's record.
     */
    take(): Value | undefined {
      if (addressee !== name) return undefined
      const record = ParamService.myParam as Value | undefined
      ParamService.myParam = addressee = undefined
      return record
    },
  }
}
