import { getHoldingsData } from '@/account/holdings'
import { logError } from '@/core/log'
import { clsScripKey, type clsUser } from '@/core/records'
import { g } from '@/core/state'
import type { ScripNews } from '@/services/records'
import { articleOf, momentOf, newsRowsOf, type ScripNewsItem } from './articles'

/** The latest article about a company that the client holds. */
export type HoldingNewsCard = ScripNewsItem & {
  ISIN: string
  secondagodate: number
  /** The latest ones about the company, this one among them. */
  articles: ScripNewsItem[]
}

const articlesPerHolding = 5
const cardsAtFirst = 4

/** The cards, the newest first. All news screens share them. */
export const holdingCards = () => g.cardNewsLst

/** Every article about the companies that have a card. */
export const holdingArticles = () => g.cardNewsDetails

/** The holdings whose news has been requested, by user. A failed request is taken out again. */
const requested = new WeakMap<clsUser, Set<string>>()

/** The articles about each of the next holdings. Failures are logged, and those holdings are tried again next time. */
async function fetchNext(count: number) {
  const user = g.User
  const known = requested.get(user) ?? new Set<string>()
  requested.set(user, known)
  const next = user.Holding.map(({ nMarketSegmentId, nToken }) => new clsScripKey(nMarketSegmentId, nToken))
    .filter((key) => !known.has(String(key)))
    .slice(0, count)
  for (const key of next) known.add(String(key))
  const replies = await Promise.all(
    next.map((key) =>
      newsRowsOf(key, articlesPerHolding).catch((error: unknown) => {
        known.delete(String(key))
        logError('HoldingNews', 'fetchNext', error)
        return []
      }),
    ),
  )
  return user === g.User ? replies.filter(({ length }) => length) : []
}

function cardOf(rows: ScripNews[]): HoldingNewsCard {
  const latest = rows[0]!
  return Object.assign(articleOf(latest), {
    ISIN: latest.ISIN || String(latest.CompanyCode),
    secondagodate: Math.floor(momentOf(latest) / 1000),
    articles: rows.map(articleOf),
  })
}

/**
 * Adds cards in one go: a slider whose cards come one by one would move under the finger. A company has one card, also
 * when its share is held on both exchanges.
 */
function addCards(replies: ScripNews[][]) {
  const cards = new Map([...holdingCards(), ...replies.map(cardOf)].map((card) => [card.ISIN, card]))
  g.cardNewsLst = [...cards.values()].sort((one, other) => other.secondagodate - one.secondagodate)
  g.cardNewsDetails = g.cardNewsLst.flatMap(({ articles }) => articles)
}

/** Adds cards for the next two holdings. */
export const loadMoreCards = async () => addCards(await fetchNext(2))

/**
 * Loads the first cards anew; the others follow as the client goes on. What is there stays until then, also when this
 * fails. When some holdings have no news, the next ones get a chance.
 */
export async function loadHoldingCards() {
  if (!(await getHoldingsData())) return
  requested.delete(g.User)
  const replies = await fetchNext(cardsAtFirst)
  addCards(replies.length < cardsAtFirst ? [...replies, ...(await fetchNext(cardsAtFirst))] : replies)
}
