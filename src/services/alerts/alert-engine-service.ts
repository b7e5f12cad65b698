import { asking } from '@/core/http'
import { rows } from '@/core/kinds'
import { g } from '@/core/state'
import type { Numeric } from '@/market/figures/numbers'
import { callsOf, path, unread } from '../gateway'
import type { AlertRequest } from '../records'
import { scripAlert } from '../records/alerts'

const { get, post, put, remove } = callsOf('AlertEngineService', () => g.AlertKafka + g.LocalComId)

/** Never from the cache: alerts also change without the app, when they fire. */
export const getScripAlerts = () =>
  get('getScripAlerts', asking(path`v2/alerts/getUserAlerts/${g.User.userId}`), { data: rows(scripAlert) })

export const setScripAlert = (alert: AlertRequest) =>
  post('setScripAlert', 'v2/alerts/setScripAlert', alert, unread)

/** Takes the whole alert, not only what is new in it. */
export const updateScripAlert = (alert: AlertRequest) =>
  put('updateScripAlert', 'v2/alerts/setScripAlert', alert, unread)

/** By its `serverAlertId`. */
export const deleteAlert = (alertId: Numeric) =>
  remove('deleteAlert', path`v1/alerts/setScripAlert/${g.User.userId}/${alertId}`, unread)

/** Deletes the alerts given. */
export const deleteAllAlert = (alerts: { data: AlertRequest[] }) =>
  post('deleteAllAlert', 'v2/alerts/deleteScripAlert', alerts, unread)
