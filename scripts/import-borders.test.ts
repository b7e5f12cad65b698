/*
 * Tests the folder rule on two levels. The tables call checkImport directly with a file and an
 * import path, and for rejected ones with a pattern that the message must match. The last table
 * lints short pieces of code with the rule itself, to show that the various forms of import reach
 * that check.
 */
import { Linter } from 'eslint'
import { expect, test } from 'vitest'
import { checkImport, importBorders } from './import-borders.mjs'

/**
 * The importing files stand at different heights: orderbook/ high among the folders of screens,
 * shell/ near their bottom, and core/ below them all. None has to exist, because checkImport works
 * on paths alone.
 */
const screen = 'src/orderbook/list/orderbook.page.ts'
const core = 'src/core/http/index.ts'
const low = 'src/shell/menu/menu.ts'

// Lower layers without screens have no public/ folder to respect, which is why the insides of
// feed/ are allowed here.
test.each([
  ['a package', screen, 'vue'],
  ['its own folder', screen, '../rows'],
  ["a lower folder's public file", screen, '@/watchlist/public/add-panel.vue'],
  ["a higher folder's routes", low, '@/portfolio/portfolio.routes'],
  ['what opens a screen of a higher folder', low, '@/scripinfo/public/open-quote'],
  ["another folder's routes", screen, '@/shell/mpin/mpin.routes'],
  ['the insides of a lower layer', screen, '@/feed/quotes/quote-holder'],
  ['the other folder of its layer', core, '@/market'],
  ['anything, in the entry point', 'src/main.ts', './shell/start/launch'],
  ['a test double, in a test', 'src/shell/session/session.test.ts', '../testing/fake-login'],
  ['a test double, in a test double', 'src/shell/testing/fake-login.ts', '@/core/testing/fake-http'],
  [
    "a higher folder's test double, in a test",
    'src/shell/session/session.test.ts',
    '@/orderbook/testing/rows',
  ],
  ['a test double, in an end-to-end test', 'e2e/clients/app.ts', '@/shell/testing/fake-login'],
])('allowed: %s', (_, file, specifier) => {
  expect(checkImport(file, specifier)).toBeUndefined()
})

// The pattern matters as much as the rejection, since it tells which of the checks stopped the
// import. Paths are resolved before they are judged: "@/watchlist/public/../screen/pane" counts as
// src/watchlist/screen/pane and so is not public.
test.each([
  ["another folder's insides", screen, '@/watchlist/screen/watchlist.page', /Only watchlist\/public/],
  ["another folder's index", screen, '@/watchlist', /Only watchlist\/public/],
  ['a nested folder called public', screen, '@/watchlist/screen/public/rows', /Only watchlist\/public/],
  ['insides by way of public/..', screen, '@/watchlist/public/../screen/pane', /Only watchlist\/public/],
  ['insides by way of the own folder', screen, '@/orderbook/../shell/session', /Only shell\/public/],
  ['a relative path into another folder', screen, '../../shell/public/tab-bar.vue', /as @\/shell/],
  ['a relative path into a lower layer', screen, '../../core/state', /as @\/core/],
  ['a path from the root', screen, '/src/shell/session', /as @\/shell/],
  ['a higher layer', core, '@/services', /core\/ lies below services/],
  ["a higher folder's public file", low, '@/watchlist/public/add-panel.vue', /shell\/ lies below watchlist/],
  ['what opens a screen, in a layer without screens', core, '@/scripinfo/public/open-quote', /core\/ lies/],
  ['a folder without a place', screen, '@/utils/public/rows', /Add utils\/ to the layers/],
  ['a public file, in a lower layer', core, '@/shell/public/login', /core\/ lies below shell/],
  ['a test double of its own folder', screen, '../testing/fake-orders', /Only tests/],
  ['a test double of a lower layer', screen, '@/core/testing', /Only tests/],
])('rejected: %s', (_, file, specifier, message) => {
  expect(checkImport(file, specifier)).toMatch(message)
})

test("types may come from a higher layer, but not from a screen folder's insides", () => {
  expect(checkImport(core, '@/services/records', true)).toBeUndefined()
  expect(checkImport(core, '@/account/holdings', true)).toBeUndefined()
  // shell/ lies above core/, which a type-only import may ignore; what stops this one is that the
  // file is not public.
  expect(checkImport(core, '@/shell/session/records', true)).toMatch(/Only shell\/public/)
  expect(checkImport(screen, '@/watchlist/screen/watchlist.page', true)).toMatch(/Only watchlist\/public/)
})

test.each([
  ["import '@/shell/session'", 1],
  ["export * from '@/shell/session'", 1],
  ["export { login } from '@/shell/session'", 1],
  ["import('@/shell/session')", 1],
  ['import(`@/shell/session`)', 1],
  ['import(`../../${folder}/panel.vue`)', 1],
  ["import.meta.glob('@/shell/**/panel.vue')", 1],
  ["import.meta.glob(['./*.vue', '../../ordercart/**/panel.vue'])", 1],
  ['import(`./${name}.vue`)', 0],
  ["import.meta.glob(['../**/*.vue', '@/shell/public/*.vue'])", 0],
])('the rule finds in %s %i violation', (code, count) => {
  // The pattern has to cover the file name given to verify(), because ESLint by itself looks only
  // at JavaScript files.
  const config: Linter.Config = {
    files: ['**/*.ts'],
    plugins: { zolt: { rules: { borders: importBorders } } },
    rules: { 'zolt/borders': 'error' },
  }
  // Code that does not parse gives a message whose ruleId is null, so the comparison fails then
  // too, even where no violation is expected.
  const rules = new Linter().verify(code, config, screen).map(({ ruleId }) => ruleId)
  expect(rules).toEqual(Array(count).fill('zolt/borders'))
})
