// The sanitiser needs a real browser: the DOM of the unit tests parses differently.
import type { Page } from '@playwright/test'
import { expect, tap, test } from '../app'

/**
 * Pairs of the HTML that comes in and the markup that should be left. Scripts and styles go
 * together with their content, while a link that isn't a full web address loses its tag and keeps
 * its words.
 */
const cases = [
  ['Margin <b>short</b><br>by 5 &amp; more', 'Margin <b>short</b><br>by 5 &amp; more'],
  ['price < 100', 'price &lt; 100'],
  ['<img src=x onerror="steal()">Hello', 'Hello'],
  ['<script>steal()</script><style>*{}</style>Hello', 'Hello'],
  ['<a href="javascript:steal()">Hello</a>', 'Hello'],
  [
    '<a href="/control/reset">Hello</a> <a href="//evil">you</a> <a href="intent://x">too</a>',
    'Hello you too',
  ],
  ['<p onclick="steal()" style="position:fixed" id="app" data-a="1">Hello</p>', '<p>Hello</p>'],
  ['<svg onload="steal()"></svg><form action="//evil"><input name="nodeName"></form>Hello', 'Hello'],
  [
    '<a href="https://example.com/notice" target="_top">Notice</a>',
    '<a href="https://example.com/notice" target="_blank" rel="noopener noreferrer">Notice</a>',
  ],
]

/** Shows the text as the broker's "About Us". */
async function show(page: Page, body: string) {
  // Set before the page loads, because a route doesn't catch requests that have already gone out.
  await page.route(/\/content\/.*about/i, (route) => route.fulfill({ body }))
  await page.goto('/')
  await tap(page, 'About Us')
  return page.locator('.z-rich-text.about')
}

test('HTML from outside keeps its formatting and web links, which open outside the app', async ({ page }) => {
  // A div for each case lets one page load check them all, and the results match the cases by
  // position.
  const text = await show(page, cases.map(([given]) => `<div>${given}</div>`).join(''))
  const shown = () => text.evaluate(({ children }) => [...children].map(({ innerHTML }) => innerHTML))
  await expect.poll(shown).toEqual(cases.map(([, expected]) => expected))

  const address = page.url()
  await page.evaluate(() => {
    // Records the address instead of opening a tab, and returns a window as a successful call
    // would.
    window.open = (url) => ((document.body.dataset.opened = String(url)), window)
  })
  // The locator must match a single element, so this also fails if a second link gets through.
  await text.getByRole('link').click()
  await expect(page.locator('body')).toHaveAttribute('data-opened', 'https://example.com/notice')
  expect([page.url(), page.context().pages().length]).toEqual([address, 1])
})

test('lists keep their markers and table cells stand apart, also outside a dialog', async ({ page }) => {
  const text = await show(page, '<ol><li>First</li></ol><table><tr><td>1</td><td>2</td></tr></table>')
  await expect(text.getByRole('list')).toHaveCSS('list-style-type', 'decimal')
  // Browsers give cells a padding of 1px by default, so another value shows that the app's own
  // style applies.
  await expect(text.getByRole('cell').first()).not.toHaveCSS('padding-right', '1px')
})

test('without the sanitiser the words are shown as plain text', async ({ page }) => {
  await page.route(/\/assets\/sanitize-/, (route) => route.abort())
  const text = await show(page, '<img src=x onerror="steal()"><script>steal()</script><b>5 &amp; more</b>')
  // This is how the plain text "5 & more" is serialised: the entity was decoded once, and neither
  // tags nor the script's words are left.
  await expect(text).toHaveJSProperty('innerHTML', '5 &amp; more')
})
