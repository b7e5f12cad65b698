import { clsConstants } from '@/core/constants'
import { HttpService } from '@/core/http'
import { Model } from '@/core/screen'
import { LocalStorageService } from '@/core/storage'
import { contentFolder } from '../initialize/content-files'
import { builtInMenu, visibleItems, type DynamicMenuItem } from './menu-items'

export type HelpQuestion = { ID: string | number; question: string }

const storedUnder = clsConstants.LOCAL_STORAGE_DYNAMIC_MENU

/** The content server needs no session, and gets none. What it can't give changes nothing. */
const fetchFile = <File>(name: string) =>
  HttpService.getWithOutHeader<File | null>(`${contentFolder()}/${name}`).catch(() => null)

const hasRows = <Row>(list: Row[] | null | undefined): list is Row[] => Array.isArray(list) && list.length > 0

/** What the broker's content server says about the menu. */
export class MenuFiles extends Model {
  /** The whole menu; what of it is shown depends on the person. */
  allItems = builtInMenu
  needHelpData: HelpQuestion[] = []
  private loadedAt = 0

  get dynamicMenu() {
    return visibleItems(this.allItems)
  }

  get helpChips() {
    return this.needHelpData.slice(0, 10)
  }

  /** Funds screens ask for a refresh each time they have counted; the files change hardly ever. */
  load() {
    const isFresh = Date.now() - this.loadedAt < 600_000
    if (!isFresh || !this.needHelpData.length) void this.getHelpQuestions()
    if (!isFresh) void this.updateDynamicMenu()
  }

  async getHelpQuestions() {
    const file = await fetchFile<{ NeedHelp?: HelpQuestion[] }>('helpQuestion.json')
    if (Array.isArray(file?.NeedHelp)) this.needHelpData = file.NeedHelp
  }

  /** The menu of the last start stands until the file has come, which on a bad line may be never. */
  async updateDynamicMenu() {
    const [items] = await Promise.all([
      fetchFile<DynamicMenuItem[]>('dynamicmenu.json'),
      this.getDynamicMenu(),
    ])
    if (hasRows(items)) await this.saveDynamicMenu(items)
  }

  async saveDynamicMenu(items: DynamicMenuItem[]) {
    this.allItems = items
    this.loadedAt = Date.now()
    await LocalStorageService.setItem(storedUnder, items)
  }

  async getDynamicMenu() {
    const stored = await LocalStorageService.getItem<DynamicMenuItem[]>(storedUnder)
    if (hasRows(stored) && !this.loadedAt) this.allItems = stored
  }
}
