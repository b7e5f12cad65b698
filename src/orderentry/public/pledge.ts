import { pledgePageAddress } from '@/core/common/links'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import type { clsScripDetail } from '@/core/records'
import { safely } from '@/core/screen/guard'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { browser } from '@/platform/browser'

/** Whether the broker asks for a pledge, and the account has the facility. */
export const pledgesFirst = () =>
  settings.pledgesBeforeMarginFunding &&
  String(g.User.ClientFacilityTemplate.getItem(c.C_V_MENU_PLEDGE)) === '1'

/**
 * Lets the user pledge the shares of a purchase under margin funding (MTF) on the broker's page, if the broker asks for
 * that. Returns whether to go on. The page reports nothing back, so closing it always counts as done. Never rejects.
 */
export async function pledgeForMarginFunding(
  scrip: Pick<clsScripDetail, 'ISIN' | 'symbol'>,
  quantity: number,
) {
  if (!pledgesFirst() || quantity <= 0) return true
  const address = pledgePageAddress([
    ['strMTF', 'Y'],
    ['strMTF_ISIN', scrip.ISIN],
    ['strMTF_COLValue', '0.00'],
    ['strMTF_QTY', quantity],
    ['strMTF_ScripName', scrip.symbol],
  ])
  const page =
    address && (await safely('Pledge', 'openMTFBrowser', undefined, () => browser.openInApp(address)))
  if (!page) {
    toastservice.showAtBottom('Something went wrong, kindly contact administrator.')
    return false
  }
  await new Promise<void>((resolve) => page.onExit(resolve))
  return true
}
