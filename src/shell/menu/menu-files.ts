import { clsConstants } from '@/core/constants'
import { HttpService } from '@/core/http'
import { rows } from '@/core/kinds'
import { Model } from '@/core/screen'
import { LocalStorageService } from '@/core/storage'
import { contentFolder } from '../initialize/content-files'
import { loadHelpQuestions, type HelpQuestion } from '../public/broker/help-questions'
import { builtInMenu, menuItem, visibleItems, type DynamicMenuItem } from './menu-items'

const readMenu = rows(menuItem)

const storedUnder = clsConstants.LOCAL_STORAGE_DYNAMIC_MENU

/** Loads a file of the content server, without the session's token. Returns null on failure. */
const fetchFile = <File>(name: string) =>
  HttpService.getWithOutHeader<File | null>(`${contentFolder()}/${name}`).catch(() => null)

/** The menu and the help questions, from the broker's content server. */
export class MenuFiles extends Model {
  /** All entries; `dynamicMenu` has those that the current user sees. */
  allItems = builtInMenu
  needHelpData: HelpQuestion[] = []
  private loadedAt = 0

  get dynamicMenu() {
    return visibleItems(this.allItems)
  }

  get helpChips() {
    return this.needHelpData.slice(0, 10)
  }

  /** Funds screens request a refresh after every update, so the files are reloaded at most every ten minutes. */
  load() {
    const isFresh = Date.now() - this.loadedAt < 600_000
    if (!isFresh || !this.needHelpData.length) void this.getHelpQuestions()
    if (!isFresh) void this.updateDynamicMenu()
  }

  async getHelpQuestions() {
    this.needHelpData = await loadHelpQuestions().catch(() => this.needHelpData)
  }

  /** Shows the stored menu until the file arrives, which on a bad connection may be never. */
  async updateDynamicMenu() {
    const [file] = await Promise.all([fetchFile('dynamicmenu.json'), this.getDynamicMenu().catch(() => {})])
    const items = readMenu(file)
    if (items.length) await this.saveDynamicMenu(items)
  }

  async saveDynamicMenu(items: DynamicMenuItem[]) {
    this.allItems = items
    this.loadedAt = Date.now()
    await LocalStorageService.setItem(storedUnder, items)
  }

  async getDynamicMenu() {
    const stored = readMenu(await LocalStorageService.getItem(storedUnder))
    if (stored.length && !this.loadedAt) this.allItems = stored
  }
}
