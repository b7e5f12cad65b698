/*
 * Tests notices, settings, switches for signing in, and the profile picture, mostly through the
 * side menu. Conditions at the broker and the state of the fingerprint reader are set before
 * `begin`. Several tests make a change and then sign in again or repeat a failed request, to see
 * what was really kept.
 */
import { back, begin, expect, openMenu, screen, sheet, tap, test, typeOtp } from '../app'
import { finger, typeMpin } from '../logins/steps'

test('notices cannot be skipped, and are found in the history afterwards', async ({ page, broker }) => {
  const notice = (title: string, more: object = {}) =>
    broker.cause('notice', { userId: 'ZOLT01', title, text: `<b>${title}</b> have changed.`, ...more })
  await notice('Terms', { checkbox: 'I have read them', mayReject: true })
  await notice('Charges', { mayReject: true, logOffQuestion: 'Log off now?' })
  // Without a fingerprint reader the app asks for the M-Pin, which the test types after logging
  // off.
  await finger(page, 'missing')
  await begin(page)
  await expect(screen(page)).toContainText('1 of 2')

  // Going back must not get past the notices: the app offers to exit, and Cancel returns to them.
  await back(page)
  await expect(page.getByText('Do you want to exit the app?')).toBeVisible()
  await tap(page, 'Cancel')
  await tap(screen(page), 'Next notice')
  // The second notice, Charges, is rejected. It carries a question about logging off, and
  // confirming that leads to the M-Pin.
  await tap(screen(page), 'Reject')
  await expect(page.getByText('Log off now?')).toBeVisible()
  await tap(page, 'Confirm')
  await expect(page.getByText('Enter M-Pin')).toBeVisible()
  await typeMpin(page, '1234')

  await screen(page).getByRole('checkbox', { name: 'I have read them' }).click()
  await tap(screen(page), 'Accept')
  // Charges comes up again after the new login, because rejecting it did not settle it.
  await expect(screen(page)).toContainText('Charges have changed.')
  await tap(screen(page), 'Accept')
  await openMenu(page)
  await page.locator('ion-menu').getByText('Notices').click()
  await expect(screen(page).getByText('Accepted')).not.toHaveCount(0)
  await screen(page).getByText('History').last().click()
  // Charges was accepted in the end, but its history must still contain the earlier rejection.
  await expect(sheet(page).getByText('Rejected')).toBeVisible()
})

const openSettings = async (page: Parameters<typeof openMenu>[0]) => {
  await openMenu(page)
  await page.locator('ion-menu').getByText('Settings', { exact: true }).click()
  await expect(screen(page).getByRole('heading', { name: 'Settings' })).toBeVisible()
}

test('theme, font size and first page survive a restart', async ({ page }) => {
  await finger(page, 'missing')
  await begin(page)
  await openSettings(page)
  await screen(page).getByRole('radio', { name: 'Dark' }).click()
  await screen(page).getByRole('radio', { name: 'Large' }).click()
  await tap(screen(page), /Change Default/)
  await sheet(page).getByRole('radio', { name: 'Orders' }).click()
  // The new first page must be shown as chosen before the reload, or the restart could come too
  // early to test it.
  await expect(screen(page).getByRole('button', { name: /Change Default/ })).toContainText('Orders')

  await page.reload()
  // The reload acts as the restart: the user signs in again and must land on Orders, with theme
  // and font size still applied.
  await expect(page.getByText('Enter M-Pin')).toBeVisible()
  await typeMpin(page, '1234')
  await expect(screen(page).getByRole('heading', { name: 'Orders' })).toBeVisible()
  await expect(page.locator('body')).toHaveClass(/dark/)
  await expect(page.locator('body')).toHaveClass(/fontsize-lg/)
})

test('authenticator codes are switched on, and quick logins off only when the gateway says so', async ({
  page,
  broker,
}) => {
  await broker.cause('client', { userId: 'ZOLT01', secondFactor: 'TOTP_OPT' })
  await begin(page)
  await openSettings(page)
  const enabled = screen(page).getByRole('switch', { name: 'Enable TOTP' })
  await enabled.click()
  // Switching on takes two codes: the one-time password first, then a code from the authenticator.
  await typeOtp(page)
  await tap(screen(page), 'Enter TOTP')
  await screen(page).getByRole('textbox').fill('123456')
  await screen(page)
    .getByRole('button', { name: /Verify|Submit/ })
    .click()
  await expect(enabled).toBeChecked()

  // Each entry names a switch, the request that is made to fail, and the message expected for it.
  // Both switches are on at this point.
  for (const [name, call, refusal] of [
    ['Enable TOTP', 'totp', 'Failed to Disable TOTP Setting'],
    ['Fingerprint / FaceID', 'setMPIN', 'Failed to disable Fingerprint/FaceID.'],
  ] as const) {
    const toggle = screen(page).getByRole('switch', { name })
    // The fault is used up by the first attempt, after which the switch must still be on. The
    // second attempt goes through, and only then may it turn off.
    await broker.cause('fault', { call, status: 500, times: 1 })
    await toggle.click()
    await tap(page, 'Yes')
    await expect(page.getByText(refusal)).toBeVisible()
    await expect(toggle).toBeChecked()
    await toggle.click()
    await tap(page, 'Yes')
    await expect(toggle).not.toBeChecked()
  }
})

test('a profile picture is uploaded, shown in the menu and removed', async ({ signedIn: page }) => {
  await openMenu(page)
  const menu = page.locator('ion-menu')
  await menu.getByText('View Profile Information').click()
  await tap(screen(page), 'Change picture')
  // The listener has to be there before Gallery is tapped, as the chooser opens in response to it.
  const chooser = page.waitForEvent('filechooser')
  await tap(page, 'Gallery')
  const pixel =
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg=='
  const buffer = Buffer.from(pixel, 'base64')
  // The picture is handed over from memory, so the test needs no image file on disk.
  await (await chooser).setFiles({ name: 'me.png', mimeType: 'image/png', buffer })
  await expect(screen(page).locator('.z-avatar img')).toBeVisible()
  // The menu is checked by count, not by visibility, since it need not be open while the profile
  // is shown.
  await expect(menu.locator('.z-avatar img')).toHaveCount(1)

  await tap(screen(page), 'Change picture')
  await tap(page, 'Remove Profile')
  await tap(page, 'Yes')
  // Without a picture the avatar falls back to letters, and the image must disappear from the menu
  // as well.
  await expect(screen(page).locator('.z-avatar')).toHaveText('AR')
  await expect(menu.locator('.z-avatar img')).toHaveCount(0)
})
