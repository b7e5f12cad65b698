import { d } from '@/core/state'
import { app } from '@/platform/app'
import { device } from '@/platform/device'
import { network } from '@/platform/network'
import { currentPosition } from '@/platform/senses/position'

// The device details sent with logins, orders and logs. Each query fills its own fields, and leaves them unchanged when
// it fails.

async function setDeviceDetails() {
  const { name, model, manufacturer, platform, osVersion, webViewVersion } = await device.info()
  d.DeviceSerialNo = name
  d.DeviceModel = model
  d.DeviceManufacturer = manufacturer
  d.DevicePlatform = platform
  d.DevicePlatformVersion = osVersion
  d.DeviceWebViewVersion = webViewVersion
}

async function setDeviceId() {
  d.DeviceUDID = await device.id()
}

async function setAppDetails() {
  const { name, id, version, build } = await app.info()
  d.AppName = name
  d.AppPackageName = id
  d.AppVersion = version
  d.AppVersionCode = build
}

export async function setIPAddress() {
  d.ipAddress = await network.address()
}

export async function setGeolocation() {
  const { latitude, longitude } = await currentPosition()
  d.GeoLocLatitude = latitude
  d.GeoLocLongitude = longitude
}

let asked: Promise<'true'> | undefined

/** Resolves when the details that a login needs have been read. Runs once; later callers share the result. */
export function pluginsInitialize(): Promise<'true'> {
  asked ??= Promise.allSettled([setDeviceDetails(), setDeviceId(), setAppDetails()]).then(() => 'true')
  return asked
}
