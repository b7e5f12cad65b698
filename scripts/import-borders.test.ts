import { expect, test } from 'vitest'
import { checkImport } from './import-borders.mjs'

const screen = 'src/orderbook/list/orderbook.page.ts'
const core = 'src/core/http/index.ts'

test.each([
  ['a package', screen, 'vue'],
  ['its own folder', screen, '../rows'],
  ["another folder's public file", screen, '@/watchlist/public/add-panel.vue'],
  ["another folder's routes", screen, '@/shell/mpin/mpin.routes'],
  ['the insides of a lower layer', screen, '@/feed/quotes/quote-holder'],
  ['the other folder of its layer', core, '@/market'],
  ['anything, in the entry point', 'src/main.ts', './shell/start/launch'],
  ['a test double, in a test', 'src/shell/session/session.test.ts', '../testing/fake-login'],
  ['a test double, in a test double', 'src/shell/testing/fake-login.ts', '@/core/testing/fake-http'],
  ['a test double, in an end-to-end test', 'e2e/clients/app.ts', '@/shell/testing/fake-login'],
])('allowed: %s', (_, file, specifier) => {
  expect(checkImport(file, specifier)).toBeUndefined()
})

test.each([
  ["another folder's insides", screen, '@/watchlist/screen/watchlist.page', /Only watchlist\/public/],
  ["another folder's index", screen, '@/watchlist', /Only watchlist\/public/],
  ['a nested folder called public', screen, '@/watchlist/screen/public/rows', /Only watchlist\/public/],
  ['insides by way of public/..', screen, '@/watchlist/public/../screen/pane', /Only watchlist\/public/],
  ['insides by way of the own folder', screen, '@/orderbook/../shell/session', /Only shell\/public/],
  ['a relative path into another folder', screen, '../../shell/public/tab-bar.vue', /as @\/shell/],
  ['a relative path into a lower layer', screen, '../../core/state', /as @\/core/],
  ['a higher layer', core, '@/services', /core\/ lies below services/],
  ['a public file, in a lower layer', core, '@/shell/public/holdings', /core\/ lies below shell/],
  ['a test double of its own folder', screen, '../testing/fake-orders', /Only tests/],
  ['a test double of a lower layer', screen, '@/core/testing', /Only tests/],
])('rejected: %s', (_, file, specifier, message) => {
  expect(checkImport(file, specifier)).toMatch(message)
})

test("types may come from a higher layer, but not from a screen folder's insides", () => {
  expect(checkImport(core, '@/services/records', true)).toBeUndefined()
  expect(checkImport(core, '@/shell/public/holdings', true)).toBeUndefined()
  expect(checkImport(core, '@/shell/session/records', true)).toMatch(/Only shell\/public/)
  expect(checkImport(screen, '@/watchlist/screen/watchlist.page', true)).toMatch(/Only watchlist\/public/)
})
