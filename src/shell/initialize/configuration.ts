import { clsConstants } from '@/core/constants'
import { SqliteService } from '@/core/database'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { AppInitService } from '@/core/sync'
import { openWaitingLink } from '../events/deep-links'
import { hasConfiguration } from '../start/kept-data'
import { getCacheRoutes, loadTabInfo } from './content-files'
import { loadDescriptor } from './scrip-database'

/** Applies a configuration that arrives after the first screen was chosen. */
export function applyConfiguration() {
  applySettings()
  loadContent()
  void openWaitingLink()
}

/** Copies the broker's configuration into the app-wide state. */
export function applySettings() {
  clsConstants.setInputLengths({
    mpin: settings.mpinLength,
    minPassword: settings.minPasswordLength,
    password: settings.passwordLength,
  })
  g.CMOTMode = settings.corporateDataMode
  g.writeAnalytics = settings.usageAnalyticsMode
  g.writeLogs = settings.logMode
  g.X_API_KEY = settings.apiKeyPrefix && `${settings.apiKeyPrefix}_${g.ComId}`
  g.BannedScriptStatusFlag = settings.warnsOfBannedScrips
  g.GSMGradeCategory = settings.warnsOfSurveillance
  g.isAddendumAndNoticeEnable = settings.showsNotices
  g.showBranches = String(settings.showsBranches)
  g.interceptorMode = settings.replyCacheMode
  // Whether or not the database has been opened yet: a quick start comes here first.
  g.sqliteMode = settings.scripDatabaseMode
  g.isOrderCartEnabled = settings.orderCartMode
  g.PellowPGQSMode = settings.paymentLinkMode ?? g.PellowPGQSMode
  g.pubsub.publish('MENU_SHOW_HIDE')
  g.pubsub.publish('MENU_DYNAMIC')
}

/** The files to which the configuration points. */
export function loadContent() {
  void loadTabInfo()
  void getCacheRoutes()
  if (g.interceptorMode !== 'true') void SqliteService.removeCacheItems('interceptor')
  void loadDescriptor()
}

let asking: Promise<unknown> | undefined

/** Requests the configuration again if the start failed to get one. No login is possible without it. */
export function bringMissingConfiguration() {
  if (hasConfiguration()) return Promise.resolve()
  asking ??= AppInitService.initializeApp()
    .then(() => hasConfiguration() && applyConfiguration())
    .finally(() => (asking = undefined))
  return asking
}

/** Requests the configuration again: an app that stays open for days still has the login key of its start. */
export const renewConfiguration = () => AppInitService.initializeApp().then(applySettings)
