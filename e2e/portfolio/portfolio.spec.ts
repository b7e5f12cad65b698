import { back, beginWithEmptyAccount, expect, holdPrice, screen, sheet, tap, test } from '../app'
import { expectAccessible } from '../app/accessibility'
import { card, names, openPortfolio, rows } from './steps'

const paise = (text = '') => Number(text.replace(/[^\d-]/g, ''))

test('row and card follow the price, and the sheet leads to a sale of the free shares', async ({
  signedIn: page,
  broker,
}) => {
  await openPortfolio(page)
  await expect(card(page)).toContainText(/\d+ holdings/)
  await expect(card(page)).toContainText(/Overall P\/L\s*₹-?\d/)
  await expectAccessible(page, 'portfolio')

  await tap(page, 'Search holdings')
  await sheet(page).getByRole('searchbox').fill('nothing')
  await expect(page.getByText("No holding's available")).toBeVisible()
  await sheet(page).getByRole('searchbox').fill(' itc')
  await holdPrice(broker, 'ITC', 400)
  await expect(sheet(page).locator('.z-row')).toContainText('LTP: 400.00')
  await sheet(page).locator('.z-row').click()
  await expect(sheet(page)).toContainText(/Current Value:\s*80,000.00/)
  await tap(page, 'Quantity Details')
  await expect(page.getByRole('row', { name: 'DP' }).getByRole('cell')).toHaveText(['250', '0', '50', '200'])

  await tap(page, 'Sell')
  await expect(page.getByRole('heading', { name: 'Select Exchange' })).toBeVisible()
  await back(page)
  await expect(page.locator('ion-modal.show-modal')).toHaveCount(0)
  await expect(page.getByRole('tab', { name: 'Holdings' })).toBeHidden()
  await expect(screen(page).getByRole('textbox').first()).toHaveValue('200')
})

test('the card equals the sum of its rows', async ({ signedIn: page, broker }) => {
  await page.setViewportSize({ width: 390, height: 2000 })
  await openPortfolio(page)
  await expect(card(page)).toContainText(/Overall P\/L\s*₹-?\d/)
  await broker.cause('feed', { silent: true })
  await expect(async () => {
    const profits = (await rows(page).allTextContents()).map((row) =>
      paise(/Overall PL: (\S+)/.exec(row)?.[1]),
    )
    const total = /Overall P\/L\s*([^(]+)/.exec((await card(page).textContent())!)?.[1]
    expect(paise(total)).toBe(profits.reduce((sum, profit) => sum + profit))
  }).toPass()
})

test('the order and the tab are there after a new login', async ({ signedIn: page }) => {
  await openPortfolio(page)
  await tap(page, 'Sort and filter')
  await tap(page, 'Z to A')
  await tap(page, 'Apply')
  await expect(names(page).first()).toHaveText('ZOMATO')
  await page.getByRole('tab', { name: 'Positions' }).click()
  await page.getByText(/^Overall \(/).click()
  await expect(rows(page).filter({ hasText: 'BANKNIFTY' })).toBeVisible()

  await page.reload()
  await tap(page, 'Right finger')
  await openPortfolio(page)
  await expect(rows(page).filter({ hasText: 'BANKNIFTY' })).toBeVisible()
  await page.getByRole('tab', { name: 'Holdings' }).click()
  await expect(names(page).first()).toHaveText('ZOMATO')
  await tap(page, 'Remove Alphabetically : Z to A')
  await expect(names(page).first()).toHaveText('RELIANCE')
})

test('a filter can be cleared as soon as its sheet opens, on a small phone', async ({ signedIn: page }) => {
  await page.setViewportSize({ width: 360, height: 640 })
  await openPortfolio(page)
  await page.evaluate(() => document.body.classList.add('fontsize-lg'))
  for (const name of ['Sort and filter', 'Z to A', 'Apply']) await tap(page, name)
  await expect(names(page).first()).toHaveText('ZOMATO')

  await tap(page, 'Sort and filter')
  for (const name of ['Close', 'Clear', 'Apply'])
    await expect(sheet(page).getByRole('button', { name, exact: true })).toBeInViewport({ ratio: 1 })
  await tap(page, 'Clear')
  await tap(page, 'Close')
  await expect(names(page).first()).toHaveText('RELIANCE')
})

test('nothing is left of a filter that closes while it is dragged', async ({ signedIn: page }) => {
  await openPortfolio(page)
  await tap(page, 'Sort and filter')
  const apply = page.getByRole('button', { name: 'Apply' })
  await sheet(page).getByRole('heading', { name: 'Sort & Filter' }).hover()
  await page.mouse.down()
  await page.mouse.move(180, 100, { steps: 5 })
  await expect(apply).toBeInViewport({ ratio: 1 })
  await back(page)
  await expect(sheet(page)).toHaveCount(0)
  await expect(apply).toHaveCount(0)
})

test('funds are filtered, and a plan shows its mandate', async ({ signedIn: page }) => {
  await openPortfolio(page)
  await page.getByRole('radio', { name: 'MF' }).click()
  await expect(rows(page).first()).toContainText('Investment Value:')
  await tap(page, 'Sort and filter')
  await page.getByRole('region', { name: 'AMC' }).getByRole('button', { name: 'HILL' }).click()
  await tap(page, 'Apply')
  await expect(page.getByText(/\d of \d holdings/)).toBeVisible()

  await rows(page).filter({ hasText: 'Flexi Cap' }).click()
  await expect(sheet(page)).toContainText(/SIP Details.*of every month/)
  await tap(page, 'Details')
  await expect(sheet(page)).toContainText(/Mandate Start Date\s*\d\d\/\d\d\/\d{4}/)
  await back(page)
  await expect(page.getByText('Auto Debit from')).toBeHidden()
  await expect(page.getByRole('button', { name: 'Redeem' })).toBeVisible()
})

test('a failed load is not an empty portfolio', async ({ page, broker }) => {
  await broker.cause('fault', { call: 'getStockView', status: 500 })
  await beginWithEmptyAccount(page)
  await openPortfolio(page)
  await expect(page.getByText('Your holdings could not be loaded.')).toBeVisible()
  await expect(card(page)).not.toContainText('0.00')

  await broker.cause('faults/clear')
  await tap(page, 'Try again')
  await expect(page.getByText('Your holdings seems empty')).toBeVisible()
  await expect(card(page)).toContainText(/Current Value\s*₹0.00/)
  await page.getByRole('radio', { name: 'MF' }).click()
  await tap(page, 'Sort and filter')
  await expect(page.getByText('No Holdings data available to Filter.')).toBeVisible()
})

test('the side menu loads the buying power again after an order', async ({ signedIn: page, broker }) => {
  const power = page.locator('ion-menu').getByText(/Buying power/)
  await openPortfolio(page)
  await tap(screen(page), 'Menu')
  const before = (await power.textContent())!
  // The order's event tells the app that the figure is out of date.
  await broker.cause('client', { userId: 'ZOLT01', cash: 2_000_000 })
  await broker.cause('order', {
    userId: 'ZOLT01',
    exchange: 'NSE_EQ',
    symbol: 'INFY',
    side: 'BUY',
    product: 'DELIVERY',
    quantity: 1,
  })
  await expect(power.filter({ hasNotText: before })).toBeVisible()
})

test.describe('on a first visit', () => {
  test.use({ tours: true })

  test('the tour waits for the Overall list', async ({ signedIn: page }) => {
    await tap(page, 'End tour')
    await openPortfolio(page)
    await page.getByRole('tab', { name: 'Positions' }).click()
    await page.getByText(/^Overall \(/).click()
    await expect(page.getByRole('dialog', { name: 'To Square off or Convert position' })).toBeVisible()
    await expect(page.locator('#btnPosition')).toBeVisible()
  })
})
