/*
 * Covers what reaches the user unasked: pushed recommendations, the hub that lists them, price
 * alerts and broker messages. call builds a push message and push hands it to the page as if the
 * phone had received it; openFromMenu, tab and rows serve the list screens. holdPrice and
 * broker.cause set prices and recommendations on the broker's side, so the lists change for known
 * reasons. Most checks concern what must not remain or return, such as a second dialog, an old
 * confirmation or an alert that has fired.
 */
import type { Page } from '@playwright/test'
import { DAY, indianMoment, spelledDay } from '../../sandbox/clock'
import { back, expect, holdPrice, openMenu, screen, sheet, tap, test } from '../app'

/**
 * The scrip is written as 1, a dollar sign and the token, so a token of 500 gives "1$500".
 */
const call = (token: number) => ({
  title: 'Buy RELIANCE',
  message: 'RELIANCE @ 2900',
  data: {
    notId: '7',
    action: 'Buy',
    scrip: `1$${token}`,
    price: '2900',
    slprice: '2850',
    sqprice: '3000',
    recoId: 'R7',
  },
})
/**
 * The message is passed as an argument because the function runs in the browser, where variables
 * of the test do not exist.
 */
const push = (page: Page, token: number) =>
  page.evaluate((message) => window.phone!.push(message), call(token))

async function openFromMenu(page: Page, name: string) {
  await openMenu(page)
  await page.locator('ion-menu').getByRole('button', { name }).first().click()
  await expect(screen(page).getByRole('heading', { name })).toBeVisible()
  await expect(screen(page)).toHaveCount(1)
}
const tab = (page: Page, name: string) => screen(page).getByRole('tab', { name }).click()
const rows = (page: Page) => screen(page).locator('ion-content li')

test('a pushed recommendation leads to a filled buy ticket, once', async ({ signedIn: page, broker }) => {
  // The price is held at 2890, apart from the recommended 2900, so the limit on the ticket can
  // only have come from the message.
  const token = await holdPrice(broker, 'RELIANCE', 2890)
  await push(page, token)
  const dialog = page.getByRole('alertdialog')
  await expect(dialog).toContainText('RELIANCE @ 2900')
  await tap(page, 'Buy')
  const ticket = screen(page).filter({ hasText: 'Available Margin' })
  await expect(ticket.locator('.is-buy').first()).toBeVisible()
  await expect(ticket).toContainText('RELIANCE')
  await expect(ticket.getByLabel('Limit', { exact: true })).toHaveValue('2900.00')
  // The same notId for a second time must not ask again.
  await push(page, token)
  // There is no event to wait for when nothing happens. Without the pause, the check below would
  // pass before a dialog had time to open.
  await page.waitForTimeout(300)
  await expect(dialog).toBeHidden()
})

test('no other recommendation or confirmation stands over the ticket that a push message opens', async ({
  signedIn: page,
  broker,
}) => {
  const token = await holdPrice(broker, 'RELIANCE', 2890)
  const plain = { price: '2900', slprice: '', sqprice: '' }
  const receive = (notId: string, action: string) => {
    const { data, ...words } = call(token)
    // Later properties win, so notId and action replace those of the template. Each message needs
    // its own notId, as a repeated one is ignored.
    const message = { ...words, message: action, data: { ...data, ...plain, notId, action } }
    return page.evaluate((sent) => window.phone!.push(sent), message)
  }
  const dialogs = page.getByRole('alertdialog')
  await receive('1', 'SELL')
  // The first dialog must be up before the second message arrives, otherwise nothing would show
  // that it is cleared away.
  await expect(dialogs).toHaveCount(1)
  await receive('2', 'BUY')
  await tap(page, 'BUY')
  const ticket = (name: string) => screen(page).filter({ hasText: name })
  await expect(ticket('Buy RELIANCE')).toBeVisible()
  // Answering the BUY message also removes the unanswered SELL dialog, which would otherwise stand
  // over the ticket.
  await expect(dialogs).toHaveCount(0)
  await ticket('Buy RELIANCE').getByRole('button', { name: 'Buy', exact: true }).last().click()
  await expect(sheet(page)).toContainText('Confirm your Buy Order')
  // Arrives while the buy order awaits confirmation. Following it must drop that confirmation
  // along with the old ticket.
  await receive('3', 'SELL')
  await tap(page, 'SELL')
  await expect(ticket('Sell RELIANCE')).toBeVisible()
  await expect(page.getByText('Confirm your Buy Order')).toBeHidden()
})

test('the hub lists recommendations, and opens their carts', async ({ signedIn: page }) => {
  await openFromMenu(page, 'Notifications')
  await expect(screen(page)).toContainText(/4\d Recommendations/)
  await tap(page, 'Sort and filter')
  await tap(page, 'Order Cart')
  await tap(page, 'Apply')
  await expect(rows(page)).toHaveCount(3)
  await rows(page).filter({ hasText: 'MONTHLY FIVE' }).getByRole('button', { name: 'Trade' }).click()
  await expect(screen(page).getByText('5 Scrips')).toBeVisible()
  await expect(screen(page)).toHaveCount(1)
  await back(page)
  // Still three after the return, so the filter has been kept.
  await expect(rows(page)).toHaveCount(3)
})

test('the search finds what is not on the first page, also after a failure', async ({
  signedIn: page,
  broker,
}) => {
  // Recommended before the 25 others, so it falls behind them and off the first page.
  await broker.cause('recommend', { exchange: 'NSE_EQ', symbol: 'WIPRO' })
  for (let i = 0; i < 25; i++) await broker.cause('recommend', { exchange: 'NSE_EQ', symbol: 'SBIN' })
  await openFromMenu(page, 'Notifications')
  await expect(rows(page).first()).toContainText('SBIN')
  // Set once the first page is there, so that the failure strikes the search and not the opening
  // of the list.
  await broker.cause('fault', { call: 'recommendations', status: 500, times: 1 })
  await tap(page, 'Search')
  // The keys go to whatever has the focus, so this also shows that 'Search' puts the cursor in its
  // field.
  await page.keyboard.type('wip')
  await tap(page, 'Try again')
  await expect(rows(page).first()).toContainText('WIPRO')
})

test('an alert that fires moves to Triggered, and several are removed at once', async ({
  signedIn: page,
  broker,
}) => {
  await openFromMenu(page, 'Notifications')
  await tab(page, 'Alerts')
  await expect(screen(page)).toContainText('Pending(2)')
  // The price of 3500 sets off the RELIANCE alert, which takes the pending count from two to one.
  await holdPrice(broker, 'RELIANCE', 3500)
  await expect(screen(page)).toContainText('Pending(1)')
  await tap(page, 'View')
  await expect(rows(page).filter({ hasText: 'RELIANCE' })).toContainText('Triggered:')
  await tap(page, /^Pending/)
  await tap(page, 'Remove alerts')
  await screen(page).getByRole('checkbox', { name: 'Select All' }).click()
  await tap(page, 'Remove Alert')
  // The screen beneath has a button of the same name, so the one in the sheet is asked for.
  await sheet(page).getByRole('button', { name: 'Remove Alert' }).click()
  await expect(screen(page)).toContainText('Alert(s) Removed Successfully.')
  await back(page)
  await expect(screen(page)).toContainText('No pending alerts')
})

// The oldest of 60 messages is 59 days before the newest. Taking off 8 hours 55 minutes as well
// allows for a clock before the morning's sending: at 8:00 on the 10th it gives 23:05 on the 9th,
// the day of the newest message so far.
test("broker messages scroll to the very last, and another exchange's replace the list", async ({
  signedIn: page,
  day,
}) => {
  // There is one for each of the past 60 mornings, sent at 8:55.
  const [date, month] = spelledDay(indianMoment(day) - 59 * DAY - (8 * 60 + 55) * 60_000).split('-')
  await openFromMenu(page, 'Messages')
  const content = screen(page).locator('ion-content')
  await expect(rows(page).first()).toBeVisible()
  // Reaching the bottom can bring in older messages and move the bottom further down, so scrolling
  // and checking repeat until the oldest day is last.
  await expect(async () => {
    await content.evaluate(async (element: HTMLIonContentElement) => element.scrollToBottom(0))
    const texts = await page.locator('.message small').allTextContents()
    expect(texts.at(-1)).toContain(`${date} ${month}`)
  }).toPass()
  await tab(page, 'Exchange')
  const first = rows(page).first()
  // Waits for the first exchange's messages, so that the change to BSE in the same row is a real
  // replacement.
  await expect(first).toContainText('NSE')
  await tap(page, /NSE EQ/)
  await page.getByRole('radio', { name: /BSE/ }).first().click()
  await tap(page, 'Close')
  await expect(first).toContainText('BSE')
})
