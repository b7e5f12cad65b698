import { clsConstants as c } from '@/core/constants'

type Classes = [background: string, text: string]

const positive: Classes = ['background-positive', 'color-on-primary']
const important: Classes = ['background-important', 'color-on-primary']
const subdued: Classes = ['background-subtext', 'color-on-primary']
const confirmed: Classes = ['background-positive-contrast', 'color-positive']
const refused: Classes = ['background-negative-contrast', 'color-negative']
const secondary: Classes = ['background-highlighter-secondary-contrast', 'color-highlighter-secondary']

/** States of an issue and of an application for it. */
const ofIssues = new Map<string, Classes>([
  [c.C_S_IPO_ORDERSTATUS_ONGOING, positive],
  [c.C_S_IPO_ORDERSTATUS_UPCOMMING, important],
  [c.C_S_IPO_ORDERSTATUS_CLOSED, subdued],
  [c.C_S_IPO_ORDERSTATUS_CONFIRMED, confirmed],
  [c.C_S_IPO_ORDERSTATUS_PENDING, secondary],
  [c.C_S_IPO_ORDERSTATUS_MODIFIED, important],
  [c.C_S_IPO_ORDERSTATUS_REVISION_REQUEST, important],
  [c.C_S_IPO_ORDERSTATUS_PI_MODIFIED, important],
  [c.C_S_IPO_ORDERSTATUS_PI_MODIFICATION_REQ, important],
  [c.C_S_IPO_ORDERSTATUS_ALLOCATED, important],
  [c.C_S_IPO_ORDERSTATUS_REJECTED, refused],
  [c.C_S_IPO_ORDERSTATUS_REVISION_REJECTED, refused],
  [c.C_S_IPO_ORDERSTATUS_CANCELLATION_REJECTED, refused],
  [c.C_S_IPO_ORDERSTATUS_PI_REJECTED, refused],
  [c.C_S_IPO_ORDERSTATUS_CANCEL, secondary],
  [c.C_S_IPO_ORDERSTATUS_USERCANCELLED, secondary],
  [c.C_S_IPO_ORDERSTATUS_USER_CANCELLED, secondary],
  [c.C_S_IPO_ORDERSTATUS_ADMIN_CANCELLED, secondary],
  [c.C_S_IPO_ORDERSTATUS_EXCHANGE_CANCELLED, secondary],
  [c.C_S_IPO_ORDERSTATUS_CANCELLATION_REQUEST, secondary],
])

/** The classes of a status chip: [background, text]; nothing without a status. */
export function getIpoStatusCSS(status: string): Classes
export function getIpoStatusCSS(status: string | null | undefined): Classes | undefined
export function getIpoStatusCSS(status: string | null | undefined) {
  return status == null ? undefined : (ofIssues.get(status.toUpperCase()) ?? positive)
}
