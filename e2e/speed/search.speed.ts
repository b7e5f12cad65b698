import type { Page } from '@playwright/test'
import { begin, expect, screen, test } from '../app'
import { installedBuild, masterInstalled, openSearch } from '../search/steps'

// Measures the built app's search on the whole practice master. The app has no code for this: the benchmark intercepts
// the messages between the page and its SQLite worker.

/** What people have typed when they pause, from two letters to a whole contract. */
const texts =
  `re, rel, reliance, reliance fut, ta, tata, tata mot, tatasteel, hd, hdfc, hdfcbank, in, inf, infy,
  infy fut, sb, sbi, sbin, state bank, ic, icici, ax, axis, it, itc, tcs, wipro, lt, ma, maruti, m&m, mahindra,
  ba, bajaj, bajaj-auto, bank, ad, adani, sun pharma, coal, power, ni, nifty, nifty 25, nifty fut, nifty 22000,
  nifty 22000 pe, banknifty, banknifty 48000, banknifty 48000 ce, finnifty, sensex, acc opt, go, gold, gold mcx,
  silver, crude, natural, us, usdinr, eurinr`.split(/,\s+/)

interface Query {
  id?: number
  operation: string
  args: [database: string, sql: string, values: unknown[]]
}

interface Probe {
  /** The last search that the app has sent, and how long it took until its rows were back, and were drawn. */
  last?: { query: Query; returned?: number; shown?: number }
  /** Sends a query to the same worker and returns the milliseconds until its rows are back. */
  time(query: Query): Promise<number>
  /** The longest time for which the main thread was blocked, since this was last set to 0. */
  longestBlock: number
}
declare const probe: Probe

function installProbe() {
  const send = Worker.prototype.postMessage as (this: Worker, message: unknown) => void
  let worker: Worker
  let id = 0
  const probe: Probe = {
    longestBlock: 0,
    time: (query) =>
      new Promise((resolve) => {
        const [mine, start] = [--id, performance.now()]
        worker.addEventListener('message', function hear({ data }: MessageEvent<{ id: number }>) {
          if (data.id !== mine) return
          worker.removeEventListener('message', hear)
          resolve(performance.now() - start)
        })
        send.call(worker, { ...query, id: mine })
      }),
  }
  Object.assign(window, { probe })

  Worker.prototype.postMessage = function (this: Worker, query: Query) {
    if (query.operation === 'query' && /MATCH[^]*OFFSET/.test(String(query.args[1]))) {
      // eslint-disable-next-line @typescript-eslint/no-this-alias -- the worker that the app asks
      worker = this
      const [last, start] = [{ query } as NonNullable<Probe['last']>, performance.now()]
      probe.last = last
      const { onmessage } = this
      this.onmessage = (reply: MessageEvent<{ id: number }>) => {
        if (reply.data.id === query.id) {
          last.returned = performance.now() - start
          this.onmessage = onmessage
        }
        onmessage?.call(this, reply)
      }
      new MutationObserver((_, observer) => {
        if (!document.querySelector('.ion-page:not(.ion-page-hidden) .hit')) return
        last.shown = performance.now() - start
        observer.disconnect()
      }).observe(document.body, { childList: true, subtree: true })
    }
    send.call(this, query)
  }

  let before = performance.now()
  setInterval(() => {
    const now = performance.now()
    probe.longestBlock = Math.max(probe.longestBlock, now - before)
    before = now
  }, 4)
}

/** Repeats the last search, alternating with a bare index query for 25 hits, and returns the median times. */
const repeat = (page: Page) =>
  page.evaluate(async () => {
    const { query, returned, shown } = probe.last!
    probe.last = undefined
    const [database, , [words]] = query.args
    const sql = `SELECT scripmaster.* FROM scripsearch JOIN scripmaster ON scripmaster.id = scripsearch.rowid
      WHERE scripsearch MATCH ? LIMIT 25`
    const [ranked, bare]: [number[], number[]] = [[], []]
    for (let round = 0; round < 7; round++) {
      ranked.push(await probe.time(query))
      bare.push(await probe.time({ operation: 'query', args: [database, sql, [words]] }))
    }
    const middle = (times: number[]) => times.sort((a, b) => a - b)[3]!
    return { returned: returned!, shown: shown!, ranked: middle(ranked), bare: middle(bare) }
  })

const within = (share: number, times: number[]) =>
  times.toSorted((a, b) => a - b)[Math.ceil(times.length * share) - 1]!
const sum = (times: number[]) => times.reduce((all, time) => all + time, 0)

test.use({ scripMaster: true })
test.beforeEach(({ page }) => page.addInitScript(installProbe))

test('from a query to its rows', async ({ page }) => {
  await begin(page)
  await masterInstalled(page)
  await openSearch(page)
  const taken: (Awaited<ReturnType<typeof repeat>> & { text: string })[] = []
  for (const text of texts) {
    await screen(page).getByRole('searchbox').fill(text)
    await page.waitForFunction(() => probe.last?.shown)
    taken.push({ text, ...(await repeat(page)) })
  }

  const figures = (kind: Exclude<keyof (typeof taken)[0], 'text'>, name: string) => {
    const times = taken.map((one) => one[kind])
    const [middle, most] = [within(0.5, times), within(0.95, times)]
    console.log(`${name}: half within ${middle.toFixed(1)} ms, 95 of 100 within ${most.toFixed(1)} ms`)
    return { most, all: sum(times) }
  }
  const returned = figures('returned', 'from the query to its rows')
  figures('shown', 'until they are laid out')
  const ranked = figures('ranked', 'asked again')
  const bare = figures('bare', 'the bare index query')
  const worst = taken.toSorted((a, b) => b.ranked / b.bare - a.ranked / a.bare)[0]!
  console.log(
    `${texts.length} texts: ranked takes ${(ranked.all / bare.all).toFixed(2)} times the bare index query, ` +
      `at worst ${(worst.ranked / worst.bare).toFixed(2)} times ("${worst.text}")`,
  )
  expect.soft(returned.most).toBeLessThanOrEqual(50)
  expect.soft(ranked.most).toBeLessThanOrEqual(2 * bare.most)
  expect.soft(ranked.all).toBeLessThanOrEqual(2 * bare.all)
})

test('installing the scrip master does not block the page', async ({ page }) => {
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
  await begin(page)
  await openSearch(page)
  await page.waitForFunction(() => 'hasZip' in window)
  // Whatever the first screens had to do is done by then.
  await page.waitForTimeout(2000)
  expect(await installedBuild(page)).toBeNull()
  const start = Date.now()
  await page.evaluate(() => {
    probe.longestBlock = 0
    dispatchEvent(new Event('release'))
  })
  await masterInstalled(page)
  const longest = await page.evaluate(() => probe.longestBlock)
  console.log(
    `installed in ${Date.now() - start} ms; the page was blocked for ${longest.toFixed(0)} ms at most`,
  )
  expect(longest).toBeLessThanOrEqual(100)
})
