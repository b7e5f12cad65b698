import type { Page } from '@playwright/test'
import { strFromU8, unzipSync } from 'fflate'
import { begin, expect, logIn, screen, tap, test } from '../app'
import { choose, rows, showList } from './steps'

/** Shares the list and returns the address that the share sheet receives. */
async function share(page: Page, way: string) {
  await choose(page, 'Share watchlist')
  await tap(page, way)
  const [address] = /(blob:)?http\S+/.exec(await page.getByText(/https?:\/\//).innerText())!
  await tap(page, 'Cancel')
  return address
}

const read = async (page: Page, address: string) =>
  Buffer.from(await page.evaluate(async (file) => [...(await (await fetch(file)).bytes())], address))

test('a list is shared as files, and as a link that another user opens', async ({ page, broker }) => {
  test.slow() // the app starts twice
  const name = 'M/S राहुल शर्मा ₹'
  await broker.cause('client', { userId: 'ZOLT01', name })
  await broker.cause('client', { userId: 'ZOLT02', biometrics: true })
  await begin(page)
  const link = await share(page, 'Zolt')
  expect(link).toContain('%2B')

  await showList(page, 'TWO HUNDRED')
  await expect(rows(page).nth(10)).toBeVisible()
  // Rows that were never scrolled into view have their prices too.
  await expect(async () => {
    const book = unzipSync(await read(page, await share(page, 'Excel')))
    const lines = strFromU8(book['xl/worksheets/sheet1.xml']!).split('<row').slice(2)
    const prices = lines.map((line) => Number(/<c r="G\d+"[^>]*><v>([\d.]+)</.exec(line)?.[1]))
    expect(prices.filter((price) => price > 0)).toHaveLength(200)
  }).toPass()
  const pdf = (await read(page, await share(page, 'Pdf'))).toString('latin1')
  expect(pdf).toMatch(/\/Count 7\s/)

  // The link starts the app, on a phone where nobody has signed in.
  await page.evaluate(() => localStorage.clear())
  await page.goto(`/${new URL(link).search}`)
  await logIn(page, 'ZOLT02')
  await expect(screen(page).getByText('10 Scrips')).toBeVisible()
  await screen(page).getByRole('button', { name: 'Leave out TCS' }).click()
  await tap(page, 'Done')
  await expect(screen(page).getByRole('button', { name })).toBeVisible()
  await expect(rows(page)).toHaveCount(9)

  // And once more while it runs: now the name is taken.
  await page.evaluate((address) => window.phone!.link(address), link)
  await expect(screen(page).getByText('10 Scrips')).toBeVisible()
  await tap(page, 'Done')
  await expect(page.getByText('Looks like this watchlist already exists.')).toBeVisible()
  await page.getByLabel('Name', { exact: true }).fill('whole')
  await tap(page, 'Rename')
  await expect(screen(page).getByRole('button', { name: 'whole' })).toBeVisible()
  await expect(rows(page)).toHaveCount(10)
})
