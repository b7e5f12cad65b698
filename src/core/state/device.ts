import { reactive } from 'vue'

/** What the phone and the app package report about themselves; empty until start-up has asked them. */
export class clsDeviceDetails {
  DeviceUDID = ''
  DeviceModel = ''
  DeviceManufacturer = ''
  DevicePlatform = ''
  DevicePlatformVersion = ''
  DeviceWebViewVersion = ''
  /** The name that the phone's owner gave it. */
  DeviceSerialNo = ''
  AppName = ''
  AppPackageName = ''
  AppVersion = ''
  AppVersionCode = ''
  fcmRegKey = ''
  GeoLocLatitude?: number
  GeoLocLongitude?: number
  ipAddress = ''
  /** The network is up. */
  NetWorkConnected = true

  /** The record that logins, registrations, OTP requests and orders carry. */
  GetPluginDetails(): DeviceRecord {
    return {
      UDID: text(this.DeviceUDID) || pageHost(),
      DeviceModel: text(this.DeviceModel),
      DeviceSerialNo: text(this.DeviceSerialNo),
      DeviceManufacturer: text(this.DeviceManufacturer),
      DevicePlatform: text(this.DevicePlatform),
      DevicePlatformVer: text(this.DevicePlatformVersion),
      Longitude: text(this.GeoLocLongitude),
      Latitude: text(this.GeoLocLatitude),
      AppName: text(this.AppName),
      AppVersion: text(this.AppVersion),
      AppVersionCode: text(this.AppVersionCode),
      AppPackageName: text(this.AppPackageName),
      FCMRegKey: text(this.fcmRegKey),
      IP: text(this.ipAddress),
    }
  }
}

export interface DeviceRecord {
  UDID: string
  DeviceModel: string
  DeviceSerialNo: string
  DeviceManufacturer: string
  DevicePlatform: string
  DevicePlatformVer: string
  Longitude: string
  Latitude: string
  AppName: string
  AppVersion: string
  AppVersionCode: string
  AppPackageName: string
  FCMRegKey: string
  IP: string
}

const text = (value: string | number | null | undefined) => String(value ?? '')
const pageHost = () => (typeof location === 'undefined' ? '' : location.host)

export const d = reactive(new clsDeviceDetails())
