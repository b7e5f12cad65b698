import { clsConstants } from '@/core/constants'
import { HttpService } from '@/core/http'
import { Model } from '@/core/screen'
import { LocalStorageService } from '@/core/storage'
import { contentFolder } from '../initialize/content-files'
import { builtInMenu, visibleItems, type DynamicMenuItem } from './menu-items'

export type HelpQuestion = { ID: string | number; question: string }

/** What the broker's content server says about the menu. */
export class MenuFiles extends Model {
  /** The whole menu; what of it is shown depends on the person. */
  allItems = builtInMenu
  needHelpData: HelpQuestion[] = []
  private loadedAt = 0

  get dynamicMenu() {
    return visibleItems(this.allItems)
  }

  /** Funds screens ask for a refresh each time they have counted; the files change hardly ever. */
  load() {
    if (Date.now() - this.loadedAt < 600_000) return
    void this.getHelpQuestions()
    void this.updateDynamicMenu()
  }

  async getHelpQuestions() {
    const { NeedHelp } = await HttpService.getWithOutHeader<{ NeedHelp: HelpQuestion[] }>(
      `${contentFolder()}/helpQuestion.json`,
    )
    this.needHelpData = NeedHelp
  }

  async updateDynamicMenu() {
    const url = `${contentFolder()}/dynamicmenu.json`
    const items = await HttpService.getWithOutHeader<DynamicMenuItem[]>(url).catch(() => undefined)
    if (Array.isArray(items) && items.length) await this.saveDynamicMenu(items)
    else await this.getDynamicMenu()
  }

  /** Shows the menu and keeps it for starts at which the file can't be had. */
  async saveDynamicMenu(items: DynamicMenuItem[]) {
    this.allItems = items
    this.loadedAt = Date.now()
    await LocalStorageService.setItem(clsConstants.LOCAL_STORAGE_DYNAMIC_MENU, items)
  }

  async getDynamicMenu() {
    const stored = await LocalStorageService.getItem<DynamicMenuItem[]>(
      clsConstants.LOCAL_STORAGE_DYNAMIC_MENU,
    )
    if (Array.isArray(stored)) this.allItems = stored
  }
}
