import { clsAppConfigConstants as keys } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { askToGoOn } from '@/core/dialogs/question'
import type { clsScripDetail } from '@/core/records'
import { g } from '@/core/state'
import { given } from '@/market/scrips/contract-parts'
import { untilIndianMidnight } from '@/platform/indian-time'
import { isRefused, nonTransactionService, type BannedScripStatus } from '@/services'

// A future or option in its ban period may still be ordered, but the user is asked first.

/** Until when a form may rely on what it hears now of bans and cautions: for an hour, but not overnight. */
export const noticesExpiry = () => Date.now() + Math.min(3_600_000, untilIndianMidnight())

const mayBeBanned = (scrip: clsScripDetail) =>
  g.BannedScriptStatusFlag && /^(FUT|OPT)/i.test(scrip.InstrumentName)

const ask = async (message: string) => (await askToGoOn('Order Entry', message, ['Yes', 'No'])) === true

/** False also when the gateway cannot say: the broker still checks the order itself. Never rejects. */
export async function isBanned(scrip: clsScripDetail) {
  if (!mayBeBanned(scrip)) return false
  const { MktSegId, token } = scrip.scripDet
  const reply = await nonTransactionService.getBanOfScrip(MktSegId, token).catch(() => undefined)
  const flag = reply?.status ? reply.result?.[0]?.[''] : undefined
  return flag != null && Number(flag) !== 0
}

/** Returns whether the user wants to order a banned contract. */
export const confirmBan = () =>
  ask(
    g.dMsgMaster.getItem(keys.APP_BANNED_SCRIP_MESSAGE) ||
      'Security is in banned list, do you want to place order?',
  )

const cartTexts = {
  question: 'Above Security is in banned list, do you want to place order?',
  failure: 'Something went wrong, unable to fetch banned scrips status',
}

function contractText({ sSymbol, nExpiryDate, nStrikePrice, sOptionType }: BannedScripStatus) {
  const option = given(nStrikePrice) && given(sOptionType) ? [nStrikePrice, sOptionType] : []
  return [sSymbol, nExpiryDate, ...option].map(given).filter(Boolean).join(' ')
}

/** Asks about the banned contracts of a cart and returns whether to go on. A failed check stops, with a toast. */
export async function confirmBans(scrips: readonly clsScripDetail[], texts = cartTexts) {
  const scrip_info = scrips
    .filter(mayBeBanned)
    .map(({ scripDet }) => ({ mktSegmentId: scripDet.MktSegId, token: scripDet.token }))
  if (!scrip_info.length) return true
  const reply = await nonTransactionService.getBannedScripStatus({ scrip_info }).catch(() => undefined)
  if (!reply?.status || isRefused(reply)) {
    toastservice.showAtBottom(reply ? 'Unable to fetch banned scrips status' : texts.failure)
    return false
  }
  const banned = (reply.result ?? []).filter(({ nBanFlag }) => Number(nBanFlag) === 1)
  return !banned.length || ask(`${banned.map(contractText).join(', ')}<br/><br/>${texts.question}`)
}
