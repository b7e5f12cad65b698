/*
 * Collects tenant, server and port in fields, assembles them into server settings and starts the
 * app with them. A build that is not for tests is sent back on creation, and starting does nothing
 * there either. While a start is under way further ones are ignored; a failure is logged and
 * shown, after which another try is possible.
 */
import { AlertService } from '@/core/dialogs'
import { logError } from '@/core/log'
import { Screen } from '@/core/screen'
import { g } from '@/core/state'
import { build } from '@/core/state/build'
import { startWithServer } from '@/shell/public/login/chosen-server'
import { back } from '@/ui/stack'

/** Where a test build is told its broker and server, once. Clearing the app's storage brings it back. */
export class UATEnvionmentSettingPage extends Screen {
  readonly isTestBuild = g.IsUAT
  readonly environmetMode = g.ENVMODE
  readonly buildVersion = g.buildVersion
  readonly buildDate = g.buildDate
  readonly samples = { test: build.sampleTestServer, production: build.sampleServer }
  tenantId = ''
  subTenantId = ''
  environmentURL = build.server
  environmentPORT = ''
  isStarting = false

  onCreate() {
    if (!this.isTestBuild) back()
  }

  async SetEnvironment() {
    if (this.isStarting || !this.isTestBuild) return
    const { tenantId, subTenantId, environmentPORT } = this
    this.isStarting = true
    try {
      // Tenant 7, sub-tenant 2 and port 8080 give '7/', '7-2/' and ':8080/'. Without a sub-tenant
      // its path stays empty, and without a port PORT is a slash alone.
      await startWithServer({
        ComId: tenantId,
        SubComId: subTenantId,
        LocalComId: `${tenantId}/`,
        SubLocalComId: subTenantId && `${tenantId}-${subTenantId}/`,
        URL: this.environmentURL.trim(),
        PORT: environmentPORT ? `:${environmentPORT}/` : '/',
      })
    } catch (error) {
      logError('uatenvionment-setting', 'SetEnvironment', error)
      void AlertService.showAlert(`Error in set Environment ${String(error)}`)
    } finally {
      this.isStarting = false
    }
  }
}
