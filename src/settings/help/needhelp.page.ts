import { ParamService } from '@/core/browser'
import { menuTitle } from '@/core/browser/menu-title'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { orientation } from '@/platform/display/orientation'
import { loadHelpQuestions, type HelpQuestion } from '@/shell/public/broker/help-questions'
import { openWebPage } from '@/shell/public/open-web-page'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import { needHelpScreen } from '../settings.routes'

/** The questions that clients ask most, with answers and videos. */
export class NeedhelpPage extends Screen {
  readonly hdrName = menuTitle('needhelp', 'Need Help')
  /** The index of the question that was tapped in the side menu. */
  readonly chosen = needHelpScreen.take() ?? 0
  questions: Loaded<HelpQuestion[]> = loading()
  private isFullScreen = false

  onCreate() {
    delete ParamService.dynamicMenu
    void AnalyticsService.setVisitedScreen('NEED HELP', 'NEED_HELP')
    return this.load()
  }

  onWillLeave() {
    if (this.isFullScreen) void this.fullScreenClick(false)
  }

  async load() {
    this.questions = loading()
    this.questions = await loadHelpQuestions().then(
      ready,
      failed<HelpQuestion[]>('The help pages could not be loaded.'),
    )
  }

  openUrl({ url }: HelpQuestion) {
    return openWebPage(url)
  }

  /** A video may be turned while it fills the screen. The app itself stays upright. */
  fullScreenClick(isFullScreen: boolean) {
    this.isFullScreen = isFullScreen
    const turned = isFullScreen ? orientation.unlock() : orientation.lock('portrait')
    return turned.catch(() => undefined)
  }
}
