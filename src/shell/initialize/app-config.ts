import { clsConstants } from '@/core/constants'
import { SqliteService } from '@/core/database'
import { settings } from '@/core/settings'
import { g } from '@/core/state'

/** Puts the broker's configuration into what the rest of the app reads. It runs again when a sync has changed it. */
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
  g.sqliteMode = SqliteService.native ? settings.scripDatabaseMode : 'false'
  g.isOrderCartEnabled = settings.orderCartMode
  g.PellowPGQSMode = settings.paymentLinkMode ?? g.PellowPGQSMode
}
