import { asking } from '@/core/http'
import { g } from '@/core/state'
import type { Numeric } from '@/market/numbers'
import { callsOf, path } from '../gateway'
import type { ScripAlert } from '../records'

const { get, post, put, remove } = callsOf('AlertEngineService', () => g.AlertKafka + g.LocalComId)

/** Never from the cache: alerts also change without the app, when they fire. */
export const getScripAlerts = () =>
  get<ScripAlert[]>('getScripAlerts', asking(path`v2/alerts/getUserAlerts/${g.User.userId}`))

export const setScripAlert = (alert: Omit<ScripAlert, 'serverAlertId' | 'UniqueId'>) =>
  post('setScripAlert', 'v2/alerts/setScripAlert', alert)

/** Takes the whole alert, not only what is new in it. */
export const updateScripAlert = (alert: ScripAlert) =>
  put('updateScripAlert', 'v2/alerts/setScripAlert', alert)

/** By its `serverAlertId`. */
export const deleteAlert = (alertId: Numeric) =>
  remove('deleteAlert', path`v1/alerts/setScripAlert/${g.User.userId}/${alertId}`)

/** Deletes the alerts given. */
export const deleteAllAlert = (alerts: { data: ScripAlert[] }) =>
  post('deleteAllAlert', 'v2/alerts/deleteScripAlert', alerts)
