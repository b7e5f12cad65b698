import type { AlertMessage } from '@/feed'
import { createdOn } from '../session/local-time'

/** The place that all notices of fired alerts share. */
export const firedAlerts = 'alerts'

/** Alerts that are set in the app carry no remarks. */
export const firedText = ({ createDate, data }: AlertMessage) =>
  `Alert Triggered: ${data.remarks || data.symbol}${createdOn(createDate)}`
