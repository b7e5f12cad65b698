/*
 * Checks that a tapped recommendation is not lost when the app cannot show it yet, because the
 * session has expired or the login is still running. `recommendation` builds the message,
 * `window.phone.push` delivers it at the awkward moment, and `ticket` finds the order screen that
 * must open in the end.
 */
import type { Page } from '@playwright/test'
import { begin, expect, holdPrice, screen, tap, test, type Broker } from '../app'
import { typeMpin } from '../logins/steps'

/** What the app hears when the notification of a recommendation is tapped. */
async function recommendation(broker: Broker) {
  const scrip = `1$${await holdPrice(broker, 'RELIANCE', 2890)}`
  const data = { notId: '7', action: 'BUY', scrip, price: '2900', slprice: '', sqprice: '', recoId: 'R7' }
  return { title: 'Buy RELIANCE', message: 'RELIANCE @ 2900', foreground: false, data }
}
const ticket = (page: Page) => screen(page).filter({ hasText: 'Buy RELIANCE' })

test('a recommendation that is tapped after the session has expired opens after the login', async ({
  signedIn: page,
  broker,
}) => {
  const message = await recommendation(broker)
  await page.evaluate(() => {
    // Without a fingerprint the login falls back to the M-PIN, which is typed below.
    window.phone!.finger('missing')
    window.phone!.pause()
  })
  await broker.cause('expire', { userId: 'ZOLT01' })
  await page.evaluate((message) => {
    // The tap comes before the app resumes, so it is waiting when the expiry is discovered.
    window.phone!.push(message)
    window.phone!.resume()
  }, message)
  await expect(page.getByText('Your session has expired.')).toBeVisible()
  await expect(screen(page)).toContainText('Asha Rao')
  await typeMpin(page, '1234')
  await expect(ticket(page)).toBeVisible()
})

test('a recommendation that is tapped in the middle of the login opens after the notices and the landing page', async ({
  page,
  broker,
}) => {
  const message = await recommendation(broker)
  await broker.cause('setting', { key: 'APP_REGISTER_USER_LANDING_PAGE', value: '3' })
  await broker.cause('notice', { userId: 'ZOLT01', title: 'New charges', text: 'From July' })
  await broker.cause('fault', { call: 'appsync/user', delay: 3000, times: 3 })
  const syncing = page.waitForRequest(/appsync\/user/)
  // Not awaited yet: the delayed sync keeps the login busy, and the message has to arrive in that
  // gap.
  const begun = begin(page)
  await syncing
  await page.evaluate((message) => window.phone!.push(message), message)
  await begun
  await tap(screen(page).filter({ hasText: 'New charges' }), 'Accept')
  await expect(ticket(page)).toBeVisible()
})
