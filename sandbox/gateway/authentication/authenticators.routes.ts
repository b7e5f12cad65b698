import { renderSVG } from 'uqr'
import {
  AUTHENTICATION,
  C_S_API_AUTHENTICATION_QR_VERIFY,
  C_S_API_DELETE_TOTP,
} from '@/core/constants/service-paths'
import { admitToWeb } from '../../accounts/visitors'
import { Refusal, type Call } from '../../http/router'
import { fieldsOf, open, secured, success, textOf } from '../gateway'
import { namedClient } from './login.routes'
import { checkOtpToken, checkTotp } from './secrets'

const here = `${AUTHENTICATION}v1`

const field = ({ body }: Call, name: string) => textOf(fieldsOf(body)[name])

const KEY = 'PRACTICEPRACTICE'

/** The key as authenticator apps scan it. */
const picture = (userId: string) => {
  const link = `otpauth://totp/Zolt%20Practice:${encodeURIComponent(userId)}?secret=${KEY}&issuer=Zolt%20Practice`
  return `data:image/svg+xml,${encodeURIComponent(renderSVG(link, { border: 2 }))}`
}

/** What may stand in for a one-time password: authenticator apps, fingerprints, and the phone itself. */
export const routes = [
  open('POST', `${here}/user/registertotp`, (call) => {
    const client = namedClient(call)
    checkOtpToken(client, field(call, 'otp'))
    client.totpOffered = true
    return success({ qrImg: picture(client.userId), authSecret: KEY })
  }),
  secured('POST', `${here}/user/verifytotp`, (call, client) => {
    checkTotp(client, field(call, 'second_auth'), 400)
    return success()
  }),
  secured('DELETE', `${here}${C_S_API_DELETE_TOTP}`, (_call, client) => {
    Object.assign(client, { totp: false, totpOffered: false })
    return success(undefined, { message: 'TOTP Setting Disabled Successfully' })
  }),
  /** Signs the client in on the web trading site, whose login page shows the code. */
  secured('POST', `${here}${C_S_API_AUTHENTICATION_QR_VERIFY}`, (call, client) => {
    if (!admitToWeb(field(call, 'qrCodeToken'), client.userId)) throw new Refusal(400, 'Invalid QR code')
    return success()
  }),
  /** Switches the fingerprint login of a device on (with the token of a verified one-time password) or off. */
  secured('POST', `${AUTHENTICATION}:tenant/v1/setMPIN`, (call, client) => {
    const device = field(call, 'udid')
    const on = device !== '' && device !== 'NULL'
    if (on) {
      checkOtpToken(client, field(call, 'otp'))
      client.devices.add(device)
    }
    client.biometrics = on
    return success()
  }),
]
