import { BrowserService, ParamService } from '@/core/browser'
import { CommonMethods } from '@/core/common'
import { Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { ready } from '@/ui/components'

/** Outside services in which the user is signed in at once. */
export class SsoLinksPage extends Screen {
  readonly title = ParamService.dynamicMenu?.displayName || 'Other services'

  /** An entry without an address would open the app itself. */
  get links() {
    const known = settings.singleSignOnLinks.filter(({ action }) => action?.url)
    return ready(known.map((link) => ({ ...link, name: link.menuname })))
  }

  onCreate() {
    delete ParamService.dynamicMenu
  }

  openLink(menuname: string, url = '', opentype?: number | string) {
    const modes = { openmode: opentype, openmodeios: opentype }
    BrowserService.openLink(menuname, CommonMethods.createDynamicUrl(url), modes)
  }
}
