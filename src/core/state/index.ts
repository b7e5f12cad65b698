export { g, type clsGlobal } from './global'
export { d, type clsDeviceDetails, type DeviceRecord } from './device'
export { StateStoreService } from './state-store'
export type * from './handover'
