import type { Page } from '@playwright/test'
import { expect, logIn, screen, test } from '../app'
import { installedBuild, masterIsThere, openSearch } from '../search/steps'

// The search as it is built, on the whole practice master. Nothing in the app helps with the measuring: the page's
// line to its SQLite worker is tapped.

/** What people have typed when they pause, from two letters to a whole contract. */
const texts =
  `re, rel, reliance, reliance fut, ta, tata, tata mot, tatasteel, hd, hdfc, hdfcbank, in, inf, infy,
  infy fut, sb, sbi, sbin, state bank, ic, icici, ax, axis, it, itc, tcs, wipro, lt, ma, maruti, m&m, mahindra,
  ba, bajaj, bajaj-auto, bank, ad, adani, sun pharma, coal, power, ni, nifty, nifty 25, nifty fut, nifty 22000,
  nifty 22000 pe, banknifty, banknifty 48000, banknifty 48000 ce, finnifty, sensex, acc opt, go, gold, gold mcx,
  silver, crude, natural, us, usdinr, eurinr`.split(/,\s+/)

interface Question {
  id?: number
  operation: string
  args: [database: string, sql: string, values: unknown[]]
}

interface Tap {
  /** The last search that the app has sent, and how long it took until its rows were back, and were drawn. */
  last?: { question: Question; answered?: number; shown?: number }
  /** Sends a question down the same line; answers the milliseconds until the rows are back. */
  time(question: Question): Promise<number>
  /** The longest time in which the page could not answer, since this was last set to 0. */
  longestHoldUp: number
}
declare const tap: Tap

function layTap() {
  const send = Worker.prototype.postMessage as (this: Worker, message: unknown) => void
  let worker: Worker
  let id = 0
  const tap: Tap = {
    longestHoldUp: 0,
    time: (question) =>
      new Promise((resolve) => {
        const [mine, begin] = [--id, performance.now()]
        worker.addEventListener('message', function hear({ data }: MessageEvent<{ id: number }>) {
          if (data.id !== mine) return
          worker.removeEventListener('message', hear)
          resolve(performance.now() - begin)
        })
        send.call(worker, { ...question, id: mine })
      }),
  }
  Object.assign(window, { tap })

  Worker.prototype.postMessage = function (this: Worker, question: Question) {
    if (question.operation === 'query' && /MATCH[^]*OFFSET/.test(String(question.args[1]))) {
      // eslint-disable-next-line @typescript-eslint/no-this-alias -- the worker that the app asks
      worker = this
      const [last, begin] = [{ question } as NonNullable<Tap['last']>, performance.now()]
      tap.last = last
      const { onmessage } = this
      this.onmessage = (answer: MessageEvent<{ id: number }>) => {
        if (answer.data.id === question.id) {
          last.answered = performance.now() - begin
          this.onmessage = onmessage
        }
        onmessage?.call(this, answer)
      }
      new MutationObserver((_, observer) => {
        if (!document.querySelector('.ion-page:not(.ion-page-hidden) .hit')) return
        last.shown = performance.now() - begin
        observer.disconnect()
      }).observe(document.body, { childList: true, subtree: true })
    }
    send.call(this, question)
  }

  let before = performance.now()
  setInterval(() => {
    const now = performance.now()
    tap.longestHoldUp = Math.max(tap.longestHoldUp, now - before)
    before = now
  }, 4)
}

/** Asks for the last search again, in turns with the index's own first 25 hits; of each the middle time. */
const repeat = (page: Page) =>
  page.evaluate(async () => {
    const { question, answered, shown } = tap.last!
    tap.last = undefined
    const [database, , [words]] = question.args
    const sql = `SELECT scripmaster.* FROM scripsearch JOIN scripmaster ON scripmaster.id = scripsearch.rowid
      WHERE scripsearch MATCH ? LIMIT 25`
    const [ranked, bare]: [number[], number[]] = [[], []]
    for (let round = 0; round < 7; round++) {
      ranked.push(await tap.time(question))
      bare.push(await tap.time({ operation: 'query', args: [database, sql, [words]] }))
    }
    const middle = (times: number[]) => times.sort((a, b) => a - b)[3]!
    return { answered: answered!, shown: shown!, ranked: middle(ranked), bare: middle(bare) }
  })

const within = (share: number, times: number[]) =>
  times.toSorted((a, b) => a - b)[Math.ceil(times.length * share) - 1]!
const sum = (times: number[]) => times.reduce((all, time) => all + time, 0)

test.beforeEach(({ page }) => page.addInitScript(layTap))

test('from a query to its rows', async ({ page }) => {
  await page.goto('/')
  await logIn(page)
  await masterIsThere(page)
  await openSearch(page)
  const taken: (Awaited<ReturnType<typeof repeat>> & { text: string })[] = []
  for (const text of texts) {
    await screen(page).getByRole('searchbox').fill(text)
    await page.waitForFunction(() => tap.last?.shown)
    taken.push({ text, ...(await repeat(page)) })
  }

  const figures = (kind: Exclude<keyof (typeof taken)[0], 'text'>, name: string) => {
    const times = taken.map((one) => one[kind])
    const [middle, most] = [within(0.5, times), within(0.95, times)]
    console.log(`${name}: half within ${middle.toFixed(1)} ms, 95 of 100 within ${most.toFixed(1)} ms`)
    return { most, all: sum(times) }
  }
  const answered = figures('answered', 'from the query to its rows')
  figures('shown', 'until they are laid out')
  const ranked = figures('ranked', 'asked again')
  const bare = figures('bare', 'the bare index query')
  const worst = taken.toSorted((a, b) => b.ranked / b.bare - a.ranked / a.bare)[0]!
  console.log(
    `${texts.length} texts: ranked takes ${(ranked.all / bare.all).toFixed(2)} times the bare index query, ` +
      `at worst ${(worst.ranked / worst.bare).toFixed(2)} times ("${worst.text}")`,
  )
  expect.soft(answered.most).toBeLessThanOrEqual(50)
  expect.soft(ranked.most).toBeLessThanOrEqual(2 * bare.most)
  expect.soft(ranked.all).toBeLessThanOrEqual(2 * bare.all)
})

test('installing a master holds nothing up', async ({ page }) => {
  // The zip is fetched beforehand and held back in the page: a browser under test copies every reply for its
  // inspector, on the page's own thread.
  await page.addInitScript(() => {
    const { fetch } = window
    const released = new Promise((release) => addEventListener('release', release))
    window.fetch = async (address, options) => {
      const reply = await fetch(address, options)
      if (!reply.url.endsWith('SM.zip')) return reply
      const zip = await reply.blob()
      Object.assign(window, { hasZip: true })
      await released
      return new Response(zip)
    }
  })
  await page.goto('/')
  await logIn(page)
  await openSearch(page)
  await page.waitForFunction(() => 'hasZip' in window)
  // Whatever the first screens had to do is done by then.
  await page.waitForTimeout(2000)
  expect(await installedBuild(page)).toBeNull()
  const begin = Date.now()
  await page.evaluate(() => {
    tap.longestHoldUp = 0
    dispatchEvent(new Event('release'))
  })
  await masterIsThere(page)
  const longest = await page.evaluate(() => tap.longestHoldUp)
  console.log(
    `installed in ${Date.now() - begin} ms; the page was held up for ${longest.toFixed(0)} ms at most`,
  )
  expect(longest).toBeLessThanOrEqual(100)
})
