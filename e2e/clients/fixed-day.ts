// App and broker run in one process here. For both it is an ordinary Tuesday morning in India, from which time goes on.

process.env.TZ = 'Asia/Kolkata'

const MachineDate = Date
let shift = MachineDate.parse('2025-06-10T10:30:00+05:30') - MachineDate.now()
const now = () => MachineDate.now() + shift

globalThis.Date = new Proxy(MachineDate, {
  construct: (target, given, kind) => Reflect.construct(target, given.length ? given : [now()], kind),
  get: (target, name) => (name === 'now' ? now : Reflect.get(target, name)),
})

export const passTime = (milliseconds: number) => void (shift += milliseconds)
