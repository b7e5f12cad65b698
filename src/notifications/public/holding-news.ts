import { logError } from '@/core/log'
import { clsScripKey, type clsUser } from '@/core/records'
import { g } from '@/core/state'
import { getHoldingsData, type OwnHolding } from '@/shell/public/holdings'
import { articleOf, momentOf, newsRowsOf, type ScripNewsItem } from './articles'

/** The latest article about a company that the client holds. */
export type HoldingNewsCard = ScripNewsItem & { ISIN: string; secondagodate: number }

const articlesPerHolding = 5
const cardsAtFirst = 4

/** The cards, the newest first. All news screens share them. */
export const holdingCards = () => g.cardNewsLst as HoldingNewsCard[]

/** Every article about the companies that have a card. */
export const holdingArticles = () => g.cardNewsDetails as ScripNewsItem[]

/** The holdings whose news has been requested, by user. A failed request is taken out again. */
const requested = new WeakMap<clsUser, Set<string>>()

async function addCard(user: clsUser, key: clsScripKey) {
  const rows = await newsRowsOf(key, articlesPerHolding)
  const [latest] = rows
  if (!latest || user !== g.User) return
  const cards = holdingCards()
  // A share may be held on both exchanges.
  if (cards.some(({ ISIN }) => ISIN === latest.ISIN)) return
  const card = {
    ...articleOf(latest),
    ISIN: latest.ISIN,
    secondagodate: Math.floor(momentOf(latest) / 1000),
  }
  g.cardNewsLst = [...cards, card].sort((one, other) => other.secondagodate - one.secondagodate)
  g.cardNewsDetails = [...holdingArticles(), ...rows.map(articleOf)]
}

/** Adds cards for the next holdings. Failures are logged, and those holdings are tried again at the next call. */
export async function loadMoreCards(count = 2) {
  const user = g.User
  const known = requested.get(user) ?? new Set<string>()
  requested.set(user, known)
  const next = (user.Holding as OwnHolding[])
    .map(({ nMarketSegmentId, nToken }) => new clsScripKey(nMarketSegmentId, nToken))
    .filter((key) => !known.has(String(key)))
    .slice(0, count)
  for (const key of next) known.add(String(key))
  await Promise.all(
    next.map((key) =>
      addCard(user, key).catch((error: unknown) => {
        known.delete(String(key))
        logError('HoldingNews', 'loadMoreCards', error)
      }),
    ),
  )
  return next.length
}

/** Loads the first cards unless they are there. When some holdings have no news, the next ones get a chance. */
export async function loadHoldingCards() {
  if (holdingCards().length || !(await getHoldingsData())) return
  await loadMoreCards(cardsAtFirst)
  if (holdingCards().length < cardsAtFirst) await loadMoreCards(cardsAtFirst)
}
