/*
 * Measures the feed in a page that has little else in it: the time from bytes to records, the
 * frame rate and lateness of rows under a live stream, and the memory after millions of updates.
 * One stage is built for all tests and removed at the end. Each test loads the page anew, which
 * starts a new stream, and those that compare totals or memory end the stream first.
 */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test, type Page } from '@playwright/test'
import { marketFrames, updates } from './feed-stage/market'
import { openStage } from './feed-stage/server'
import { countFrames, framesText, heapBytes } from './frames'

// From a real socket through feed and quote holder into the app's rows, at 2,000 updates a second.

let folder: string
let stage: Awaited<ReturnType<typeof openStage>>
test.beforeAll(async () => {
  // Building the stage counts against the hook's timeout, so it gets two minutes.
  test.setTimeout(120_000)
  folder = await mkdtemp(join(tmpdir(), 'feed-stage-'))
  stage = await openStage(folder)
})
test.afterAll(async () => {
  await stage.close()
  await rm(folder, { recursive: true })
})

const totals = (page: Page) => page.evaluate(() => window.feedStage.totals)

async function open(page: Page, scrips: number) {
  await page.goto(`${stage.url}?scrips=${scrips}`)
  await expect(page.locator('.z-price').first()).toHaveText(/^\d\d,\d{3}\.\d\d$/)
  // More than 6000 updates are more than 300 messages of twenty, so the page has by then recorded
  // all that it keeps for flood. At 2,000 a second this takes about three seconds.
  await expect.poll(async () => (await totals(page)).arrived, { timeout: 20_000 }).toBeGreaterThan(6000)
}

for (const form of ['binary', 'text'] as const)
  test(`from the bytes of ${form} touchlines to published records`, async ({ page }) => {
    // With no scrips the server sends no quotes, so only the replayed frames count as published.
    await page.goto(`${stage.url}?scrips=0`)
    const rounds = 21
    const { floor, feed } = await page.evaluate(
      ([frames, rounds]) => window.feedStage.besideTheFloor(frames, rounds),
      [marketFrames(form), rounds] as const,
    )
    const ratio = feed / floor
    console.log(
      `${updates} ${form} touchlines: ${feed.toFixed(1)} ms, ${ratio.toFixed(2)} times the floor of ${floor.toFixed(1)} ms`,
    )
    // Every round replays all frames, so 21 * 20,000 = 420,000 records must come out. A feed that
    // dropped some would otherwise look fast.
    expect((await totals(page)).published).toBe(rounds * updates)
    expect(ratio).toBeLessThanOrEqual(4)
  })

for (const [name, scrips] of [
  ['a screen of 50 rows', 50],
  ['a list of 500', 500],
] as const)
  test(name, async ({ page }) => {
    test.setTimeout(120_000)
    await open(page, scrips)
    const say = (what: string) => console.log(`${name}: ${what}`)

    for (const [slowdown, least] of [
      [1, 59],
      [4, 50],
    ] as const) {
      const frames = await countFrames(page, { slowdown })
      say(`${slowdown > 1 ? 'four times slower' : 'at full speed'}, ${framesText(frames)}`)
      expect.soft(frames.perSecond).toBeGreaterThanOrEqual(least)

      // The count is dropped here: countFrames runs for its slowdown, which it holds for three
      // seconds, as long as 180 frames take at 60 a second.
      const [late] = await Promise.all([
        page.evaluate(() => window.feedStage.watch(180)),
        countFrames(page, { slowdown, seconds: 3 }),
      ])
      say(`of 180 frames ${late.byOneFrame} left an update to the next one, ${late.byMore} to a later one`)
      expect.soft(late.byMore).toBe(0)
    }

    // The scrolling is measured only with the list of 500.
    if (scrips > 50) {
      // Five seconds is also how long countFrames counts by default, so the scrolling covers the
      // measurement.
      const [frames] = await Promise.all([countFrames(page), page.evaluate(() => window.feedStage.scroll(5))])
      say(`while it scrolls, ${framesText(frames)}`)
      expect.soft(frames.perSecond).toBeGreaterThanOrEqual(59)

      const [late] = await Promise.all([
        page.evaluate(() => window.feedStage.watch(180)),
        page.evaluate(() => window.feedStage.scroll(3)),
      ])
      say(`while it scrolls, ${late.byMore} of 180 frames left an update to a later one than the next`)
      expect.soft(late.byMore).toBe(0)
    }

    // Ended before comparing, so that the number stands still while the page works off what is on
    // its way.
    const sent = stage.endStream()
    await expect.poll(() => totals(page)).toEqual({ arrived: sent, published: sent })
    // The totals prove that each record was published; this proves that the rows in view have
    // drawn theirs.
    await expect.poll(() => page.evaluate((sent) => window.feedStage.rowsBehind(sent), sent)).toBe(0)
    say(`all ${sent} updates were published, and every row shows its last`)
  })

test('10 million updates leave the memory where it was', async ({ page }) => {
  test.setTimeout(600_000)
  await open(page, 500)
  // From here on the page gets only its recorded messages, as fast as it takes them and not at the
  // pace of the server.
  stage.endStream()
  const heapAfter = async (updates: number) => {
    // Adds to what was published before, in whole replays of up to 6000 updates, so it may run
    // slightly past the number asked for.
    await page.evaluate((updates) => window.feedStage.flood(updates), updates)
    return (await heapBytes(page)) / 1e6
  }
  // By then everything that is compiled or kept once is there.
  const before = await heapAfter(1_000_000)
  const after = await heapAfter(10_000_000)
  console.log(`10 million updates: ${before.toFixed(2)} MB before, ${after.toFixed(2)} MB after`)
  // Half a megabyte over 10 million updates is 0.05 bytes for each, so even one small object kept
  // per update would fail.
  expect(after - before).toBeLessThan(0.5)
})
