import type { Locator } from '@playwright/test'
import type { Instrument } from '../../sandbox/market/instrument'
import { screen, sheet, tap } from '../app/steps'
import { enter, expect, signIn, test } from './index'
import { bars, size } from './phone'

test('the first start, the login, and a later start that the finger opens', async ({ ownPhone: phone }) => {
  await phone.wipe()
  for (const arrive of [signIn, enter]) {
    // Android would drop the question for notifications while it asks for the position, or close the finger's dialog.
    phone.permitted.delete('receive')
    let answer = () => {}
    phone.state.user = new Promise((resolve) => (answer = resolve))
    await phone.start()
    setTimeout(answer, 7000)
    await arrive(phone)
    expect(phone.state.isSplashGone).toBe(true)
    await expect.poll(() => phone.permitted.size).toBe(2)
  }
  await expect(phone.page.getByText('New Update Available !')).toBeHidden()
  expect(phone.faults).toEqual([])
})

test('no button lies under the bars that the phone draws over the page', async ({ phone, system }) => {
  const { page } = phone
  const expectInReach = (button: Locator) =>
    expect
      .poll(async () => {
        const free = page.viewportSize()!.height - bars[system].bottom
        const box = await button.boundingBox()
        return box && box.y + box.height <= free && box.y >= bars[system].top
      })
      .toBe(true)

  // The end of a page without a footer.
  await tap(page, 'Menu')
  await page.locator('ion-menu').getByText('Settings', { exact: true }).click()
  const last = screen(page).getByText('Change M-Pin')
  await last.hover()
  await page.mouse.wheel(0, 10_000)
  await expectInReach(last)
  await phone.back()

  // A page of which only a part scrolls.
  await tap(page, /^NIFTY 50/)
  await screen(page).getByRole('tab', { name: 'Option Chain' }).click()
  await expectInReach(screen(page).getByRole('button', { name: 'Create Order Cart' }))
  await phone.back()

  await screen(page).getByRole('button', { name: 'MY STOCKS' }).click()
  await expectInReach(sheet(page).getByRole('button').last())
  await phone.back()

  await screen(page).getByText('RELIANCE').first().click()
  const buy = sheet(page).getByRole('button', { name: 'Buy', exact: true }).first()
  await expectInReach(buy)
  // On a smaller phone the card scrolls inside.
  await page.setViewportSize({ ...size, height: 500 })
  await expectInReach(buy)
  await page.setViewportSize(size)
  await buy.click()
  const order = screen(page).getByRole('button', { name: 'Buy', exact: true }).last()
  await expectInReach(order)
  await order.click()
  await expectInReach(sheet(page).locator('.z-swipe'))

  // On its side, the phone has them at the ends of the page.
  await page.addStyleTag({ content: 'html { --safe-area-inset-left: 48px }' })
  expect((await screen(page).locator('ion-header').boundingBox())!.x).toBe(48)
})

const recommendation = { action: 'BUY', price: '2900' }

test('a tapped notification opens what it is about, while the app runs and as its start', async ({
  phone,
  broker,
}) => {
  const { nToken } = await broker.cause<Instrument>('scrip', { exchange: 'NSE_EQ', symbol: 'RELIANCE' })
  const message = (id: string) => ({
    id,
    title: 'Buy RELIANCE',
    body: 'RELIANCE @ 2900',
    data: { ...recommendation, notId: id, scrip: `1$${nToken}` },
  })
  await phone.tap(message('1'))
  await expect(screen(phone.page).getByText('Buy RELIANCE')).toBeVisible()
  await phone.start({ push: message('2') })
  await expect(screen(phone.page).getByText('Buy RELIANCE')).toBeVisible()
})

test('a payment page over the app is left by the back key, and then paid on', async ({ phone }) => {
  const { page } = phone
  await tap(page, 'Menu')
  await page.locator('ion-menu').getByLabel('Amount').fill('500')
  await tap(page.locator('ion-menu'), 'Add Funds')
  const pay = async () => {
    await tap(screen(page), 'Add Funds')
    await expect.poll(() => phone.inApp && !phone.inApp.isClosed()).toBe(true)
  }
  await pay()
  await phone.back()
  await expect(page.getByText('The payment page was closed')).toBeVisible()
  await tap(page, 'OK')
  await pay()
  await phone.inApp!.getByRole('button', { name: 'Pay' }).click()
  await expect(screen(page).getByText('SUCCESS')).toBeVisible()
})

test('the app closes when it is left, and an iPhone starts it anew', async ({ phone }) => {
  const { page, state } = phone
  const restart =
    phone.isIos && page.waitForRequest((each) => each.isNavigationRequest()).then(() => state.isSplashGone)
  await phone.back()
  await tap(page, 'Confirm')
  if (!restart) return expect.poll(() => state.hasExited).toBe(true)
  // The opening picture covers the page until the app has started.
  expect(await restart).toBe(false)
  await expect.poll(() => state.isSplashGone).toBe(true)
  await enter(phone)
})

test('the chart follows the screen when its button turns it, and back', async ({ phone }) => {
  const { page } = phone
  await screen(page).getByText('RELIANCE').first().click()
  await sheet(page).getByRole('button', { name: 'Chart', exact: true }).first().click()
  const foot = screen(page).locator('ion-footer', { hasText: 'Buy' })
  await expect(foot).toBeVisible()
  await tap(page, 'Turn')
  await expect(foot).toBeHidden()
  // The phone's bars are at the ends of its sheets, too.
  await page.addStyleTag({ content: 'html { --safe-area-inset-left: 48px }' })
  await tap(page, 'Candle')
  expect((await sheet(page).getByRole('radio').first().boundingBox())!.x).toBeGreaterThan(48)
  await phone.back()
  await tap(page, 'Turn')
  await expect(foot).toBeVisible()

  // A keyboard leaves an upright page that is wider than high.
  const browser = await page.context().newCDPSession(page)
  const resize = async (metrics: object) => {
    const all = { width: 360, height: 340, deviceScaleFactor: 1, mobile: true, ...metrics }
    await browser.send('Emulation.setDeviceMetricsOverride', all)
    await page.evaluate(() => new Promise(requestAnimationFrame))
  }
  await resize({ screenOrientation: { type: 'portraitPrimary', angle: 0 } })
  await expect(screen(page).getByRole('button', { name: 'Search' })).toBeVisible()

  // A tablet on its side shows the upright chart in its column, also above a keyboard.
  await resize({
    width: 1180,
    height: 420,
    screenWidth: 1180,
    screenHeight: 820,
    screenOrientation: { type: 'landscapePrimary', angle: 90 },
  })
  await expect(foot).toBeVisible()
  expect((await page.locator('ion-app').boundingBox())!.width).toBe(390)
})

test('a shared watchlist reaches the share sheet as a file', async ({ phone }) => {
  const { page } = phone
  await tap(screen(page), 'More actions')
  await tap(page, 'Share watchlist')
  await tap(page, 'Pdf')
  await expect.poll(() => phone.state.shared?.file?.toString('latin1').slice(0, 5)).toBe('%PDF-')
})

// Android runs the methods of all plugins on one thread.
test('a login does not wait for the scrip master, and a failed download leaves the old one', async ({
  ownPhone: phone,
  broker,
}) => {
  await broker.cause('setting', { key: 'APP_SQLITE_DB', value: 'true' })
  let arrive = () => {}
  phone.state.network = new Promise((resolve) => (arrive = resolve))
  await phone.wipe()
  // Damaged databases, and what an unzipping that was cut off has left.
  const mirror = `file:///${phone.isIos ? 'data' : 'databases'}/Zolt2DBSQLite.db`
  const master = mirror.replace('Zolt2DB', 'SM')
  for (const file of [mirror, master, 'file:///temporary/SM.db'])
    phone.files.set(file, Buffer.from('damaged'))
  await phone.start()
  await expect.poll(() => phone.state.isDownloading).toBe(true)
  await signIn(phone)
  expect(phone.stored.has('SCRIP_ONBOARD_BUILD')).toBe(false)
  arrive()
  await expect.poll(() => phone.stored.has('SCRIP_ONBOARD_BUILD'), { timeout: 30_000 }).toBe(true)

  // The app is ended during the next download or right after it, and the one after that fails: the old master is back.
  async function update(network: Promise<void>) {
    Object.assign(phone.state, { network, isDownloading: false })
    await phone.start()
    await expect.poll(() => phone.state.isDownloading).toBe(true)
  }
  phone.stored.delete('SCRIP_ONBOARD_BUILD')
  await broker.cause('fault', { call: 'SM.zip', status: 503 })
  await update(new Promise(() => {}))
  phone.files.set(master, Buffer.from('unchecked'))
  await update(Promise.resolve())
  await expect.poll(() => phone.files.get(master)?.includes('scripranks')).toBe(true)
  expect([...phone.files.keys()].filter((name) => name.includes('/SM'))).toEqual([master])
  expect(String(phone.files.get(mirror))).toMatch(/^SQLite/)
})
