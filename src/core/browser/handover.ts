import { go, replace, root, settled, type ParamsOf, type ScreenName } from '@/ui/stack'
import { ParamService } from './param-service'

/**
 * The typed way to a screen that takes a record in `ParamService.myParam`. Declare it once, beside the screen's route:
 *
 *     export const quoteScreen = handover<'scripinfo', clsScripDetail>('scripinfo')
 *     quoteScreen.go(scrip)                       // the caller
 *     readonly scrip = quoteScreen.take()         // the screen, as a field
 *
 * A record is available only while its own move runs. Moves wait for each other, so a later tap cannot replace it, and
 * a move that fails or is dropped as a double tap leaves nothing behind.
 *
 * In a unit test, `put` the record of the screen under test, and spy on `go` to see what a caller hands over.
 */
export function handover<Name extends ScreenName, Value>(name: Name) {
  // The end of a session removes this object, and with it the records of moves that are still waiting.
  const currentRecords = () => (ParamService.myParam ??= {})

  function withRecord(record: Value, move: () => void) {
    const records = currentRecords()
    void settled().then(() => void (records[name] = record))
    move()
    void settled().then(() => delete records[name])
  }

  return {
    go: (record: Value, ...params: ParamsOf<Name>) => withRecord(record, () => go(name, ...params)),
    root: (record: Value, ...params: ParamsOf<Name>) => withRecord(record, () => root(name, ...params)),
    replace: (record: Value, ...params: ParamsOf<Name>) => withRecord(record, () => replace(name, ...params)),

    /**
     * Leaves a record for a screen that is being returned to, which takes it in `onWillEnter`. Call it right before
     * `back()` or `backTo()`, or in `onWillLeave`: it is discarded when that move ends.
     */
    put(record: Value) {
      const records = currentRecords()
      records[name] = record
      queueMicrotask(() => void settled().then(() => delete records[name]))
    },

    /** Returns the record and removes it. Returns undefined when there is none, as when a menu opens the screen by name. */
    take() {
      const records = currentRecords()
      const record = records[name] as Value | undefined
      delete records[name]
      return record
    },
  }
}
