export { g, type clsGlobal } from './global'
export { d, type clsDeviceDetails, type DeviceRecord } from './device'
export { build } from './build'
export type * from './handover'
