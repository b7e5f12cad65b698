/*
 * Makes sure that a form keeps its text while its request is under way. A table describes the
 * forms, and a loop turns each entry into a test that opens the form, fills it, sends it and holds
 * back the reply. During that pause a key press must change nothing, and once the call is refused
 * the field must still have the focus.
 */
import type { Page } from '@playwright/test'
import { begin, expect, openMenu, screen, tap, test } from '../app'
import { shows } from '../logins/steps'

async function signUp(page: Page) {
  await page.goto('/')
  await tap(page, 'Sign Up')
  // Waits for the sign-up screen, so that a tap chained to this function doesn't hit the one
  // before.
  await shows(page, 'Try it now')
}

async function openSettings(page: Page) {
  await begin(page)
  await openMenu(page)
  await page.locator('ion-menu').getByText('Settings', { exact: true }).click()
}

/** How one gets to a form, what is typed there, the button that sends it, and the call. */
const forms = {
  "a guest's mobile number": {
    open: signUp,
    texts: { 'Mobile number': '9876543210' },
    button: 'Verify',
    call: 'setGuestRegDetail',
  },
  'a registration': {
    open: (page: Page) => signUp(page).then(() => tap(page, 'Register')),
    texts: {
      Name: 'ASHA',
      'Phone Number': '9876543210',
      State: 'GOA',
      City: 'PANAJI',
      'E-Mail ID': 'a@b.in',
    },
    button: 'Submit',
    call: 'user/registration',
  },
  'a forgotten user id': {
    open: (page: Page) => page.goto('/').then(() => tap(page, 'Forgot User ID?')),
    texts: { PAN: 'ABCDE1234F', 'Date of birth': '01/01/1990' },
    button: 'Retrieve ID',
    call: 'user/details',
  },
  'a new password': {
    open: (page: Page) => openSettings(page).then(() => tap(page, 'Change Password')),
    texts: {
      'Old password': 'Practice@1',
      'New password': 'Practice@2',
      'Confirm new password': 'Practice@2',
    },
    button: 'Change password',
    call: 'user/password',
  },
  'a new M-PIN': {
    open: (page: Page) => openSettings(page).then(() => tap(page, 'Change M-Pin')),
    texts: { 'Enter Old M-PIN': '1234', 'Enter New M-PIN': '8642', 'Confirm New M-PIN': '8642' },
    button: 'Change M-PIN',
    call: 'user/mpin',
  },
}

for (const [name, { open, texts, button, call }] of Object.entries(forms))
  test(`${name} can't be changed while it is being sent`, async ({ page }) => {
    await open(page)
    const field = (label: string) => screen(page).getByLabel(label, { exact: true })
    for (const [label, text] of Object.entries(texts)) await field(label).fill(text)
    // The order of `texts` matters: its last entry is the field filled last, which therefore has
    // the focus. For the registration that is 'E-Mail ID'.
    const [label, text] = Object.entries(texts).at(-1)!
    let refuse = () => {}
    // A promise runs its function at once, so `refuse` is already the real resolver before the
    // route below can need it.
    const refused = new Promise<void>((resolve) => (refuse = resolve))
    await page.route(`**/${call}*`, (route) => refused.then(() => route.fulfill({ status: 503 })))
    // Awaited only after the click, but created before it, as a request sent earlier would go
    // unnoticed.
    const sent = page.waitForRequest(`**/${call}*`)
    // The last field keeps the focus, as it does when the keyboard's own key sends the form.
    await screen(page).getByRole('button', { name: button, exact: true }).dispatchEvent('click')
    await sent
    // In an unlocked field this would turn '8642' into '864'.
    await field(label).press('Backspace')
    await expect(field(label)).toHaveValue(text)
    refuse()
    await expect(field(label)).toBeFocused()
  })
