import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { askToGoOn } from '@/core/dialogs/question'
import type { clsScripDetail } from '@/core/records'
import { settings } from '@/core/settings'
import { d, g } from '@/core/state'
import type { Numeric } from '@/market/figures/numbers'
import { nonTransactionService, type CautionAnswer } from '@/services'

/** The exchange's notice about a share under surveillance. */
export interface Caution {
  grade: Numeric
  notice: string
}

/** The segments with surveillance measures, and the grade with which each says "none". */
const noGrade = new Map<number, number>([
  [c.C_V_NSE_CASH, 0],
  [c.C_V_BSE_CASH, 100],
])

const isWatched = (scrip: clsScripDetail) => g.GSMGradeCategory && noGrade.has(scrip.scripDet.MktSegId)
const measureOf = (scrip: clsScripDetail) => (isWatched(scrip) && scrip.sSurvMeasureDescription?.trim()) || ''

const measureText = (scrip: clsScripDetail) =>
  `${(settings.display?.GSMCatMsg || 'Security is under').trimEnd()} ${measureOf(scrip)}`
const footer = () => settings.display?.GSMCatFooter || ', would you like to continue?'

/** The caution that the scrip master knows of, if any. */
export const storedCautionOf = (scrip: clsScripDetail): Caution | undefined =>
  measureOf(scrip) ? { grade: measureOf(scrip), notice: measureText(scrip) + footer() } : undefined

/** The gateway's caution, if any. When it cannot be fetched, the scrip master's stands in. Never rejects. */
export async function fetchCaution(scrip: clsScripDetail): Promise<Caution | undefined> {
  if (!isWatched(scrip)) return undefined
  const { MktSegId, MapMktSegId, token } = scrip.scripDet
  const reply = await nonTransactionService.getGSMGradeCategory(MapMktSegId, token).catch(() => undefined)
  const [rate, text] = [reply?.result?.[0]?.[0]?.nIssueRate, reply?.result?.[1]?.[0]?.sResponseString]
  if (!reply?.status || rate == null || text == null) return storedCautionOf(scrip)
  const grade = Number(rate)
  if (grade === noGrade.get(MktSegId) || !text.trim()) return undefined
  const notice = text
    .replace('<<Exchange>>', () => scrip.ExchangeName)
    .replace('<<Scrip Name>>', () => scrip.symbol)
    .replace('<<Series/Group>>', () => scrip.Series)
    .replace('<<Grade Number>>', () => (grade === 99 || grade === 0 ? '' : String(grade)))
  return { grade, notice }
}

type Subject = Pick<CautionAnswer, 'mktSegId' | 'tkn' | 'msg' | 'mode'>

/** The order does not wait for the answer to be recorded. A dismissed dialog is no answer. */
async function ask(message: string, subject: Subject | undefined) {
  const goesOn = await askToGoOn(undefined, message, ['Yes', 'No'])
  if (subject && goesOn !== undefined) {
    const answer: CautionAnswer = {
      uID: g.User.userId,
      gID: g.User.groupId,
      productName: c.C_S_CAUTIONARYMSG_PRODUCT,
      type: goesOn ? 1 : 0,
      ...subject,
      deviceinfo: d.GetPluginDetails(),
    }
    // The service has logged a failure.
    nonTransactionService.setCautionaryMsgDetails(answer).catch(() => {})
  }
  return goesOn === true
}

const exchangeOf = (scrip: clsScripDetail) => CommonMethods.getExchangeName(scrip.scripDet.MktSegId)

/** Shows one share's notice, records the answer and returns whether to go on. */
export const confirmCaution = (scrip: clsScripDetail, { grade, notice }: Caution) =>
  ask(notice, { mktSegId: exchangeOf(scrip), tkn: scrip.scripDet.token, msg: grade })

/** The same for a cart, in one dialog. Returns true at once when none of the scrips is under surveillance. */
export async function confirmCautions(scrips: readonly clsScripDetail[], { recordsAnswer = true } = {}) {
  const watched = scrips.filter(measureOf)
  if (!watched.length) return true
  const lines = watched.map(
    (scrip) => `${scrip.ExchangeName} ${scrip.symbol} ${scrip.Series}<br/>${measureText(scrip)}<br/><br/>`,
  )
  const subject: Subject = {
    mktSegId: watched.map(exchangeOf).join('$'),
    tkn: watched.map(({ scripDet }) => scripDet.token).join('$'),
    msg: watched.map(measureOf).join('$'),
    mode: 1,
  }
  return ask(lines.join('') + footer(), recordsAnswer ? subject : undefined)
}
