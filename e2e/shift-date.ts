/**
 * Moves the clock, and returns what moves it on; timers stay as they are. It also runs in a page, so it uses nothing
 * from outside.
 */
export function shiftDate(milliseconds: number) {
  const MachineDate = Date
  const now = () => MachineDate.now() + milliseconds
  globalThis.Date = new Proxy(MachineDate, {
    construct: (target, given, kind) => Reflect.construct(target, given.length ? given : [now()], kind),
    get: (target, name) => (name === 'now' ? now : Reflect.get(target, name)),
  })
  return (more: number) => void (milliseconds += more)
}
