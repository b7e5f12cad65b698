/*
 * Sets the lint rules for the app, its practice broker, the scripts and the browser tests. Shared
 * restrictions are defined first as constants and then placed into blocks that apply by path.
 * Besides general TypeScript and Vue checks, the blocks guard the borders between folders: who may
 * import a plugin, call the account services or reach from the sandbox into the app. The Prettier
 * config comes last, so that it can turn off the formatting rules that the earlier entries
 * switched on.
 */
import prettier from 'eslint-config-prettier'
import vue from 'eslint-plugin-vue'
import ts from 'typescript-eslint'
import { importBorders } from './scripts/import-borders.mjs'

/**
 * Returns a whole `rules` object with this one rule. A block that needs further rules beside it
 * has to write the import rule out itself, as the one for the screens does.
 */
const restricted = (patterns) => ({ '@typescript-eslint/no-restricted-imports': ['error', { patterns }] })
const noPlugins = {
  regex: '^(@capacitor|@aparajita/|cordova-)',
  message: 'Only platform/ may use a plugin. Give it the small interface that you need.',
}
/**
 * Used by two rules: one reports `ParamService.myParam`, while the syntax rule borrows the message
 * for calls such as `Object.assign(ParamService, { myParam: 1 })`, where the property is never
 * read from the object by name.
 */
const myParam = {
  object: 'ParamService',
  property: 'myParam',
  message: "Use the typed `handover` that is declared beside the target screen's route.",
}

/**
 * Turns each method name into an entry of `no-restricted-properties`. The rule compares written
 * names, so it reports `TransactionService.getIPOOrderBook` but can't follow the service under
 * another variable name.
 */
const accountCalls = [
  ...['getNetPositionAll', 'getHoldingsDataForWatchList', 'getSchemeHolding', 'getMFMandateReport'],
  ...['getPeridiocityWiseBalanceInfo', 'getProductWiseBalanceInfo', 'getIPOOrderBook'],
].map((property) => ({
  object: 'TransactionService',
  property,
  message: 'account/ reads it for all screens and knows when it is out of date.',
}))
/**
 * Joined with the account calls in the block for code outside platform, core, services and
 * account, so those four folders may still read it.
 */
const marketStatus = {
  object: 'nonTransactionService',
  property: 'marketStatus',
  message: 'account/after-market.ts reads it.',
}

/**
 * Order matters: where several blocks match a file and set the same rule, the options of the last
 * one replace the earlier ones and are not merged. A file in src/core gets only the plugin ban
 * from `no-restricted-imports`, while a screen gets the later, fuller list. That list therefore
 * repeats `noPlugins`, and the property rule repeats `myParam`; dropping either there would lift
 * the ban for the screens.
 */
export default ts.config(
  { ignores: ['dist', 'node_modules', '.practice', 'test-results', 'playwright-report', 'android', 'ios'] },
  ...ts.configs.recommended,
  ...vue.configs['flat/recommended'],
  {
    files: ['**/*.vue'],
    languageOptions: { parserOptions: { parser: ts.parser } },
    rules: {
      'vue/multi-word-component-names': 'off',
      'vue/no-v-html': 'error',
      'vue/require-default-prop': 'off',
      'vue/no-restricted-syntax': [
        'error',
        {
          selector: 'MemberExpression[object.name=/^(c|clsConstants)$/][property.name=/^[A-Z]/]',
          message:
            'Read the constant in the script: a template would pull all constants into the first download.',
        },
      ],
      // Ionic's web components take real slots.
      'vue/no-deprecated-slot-attribute': 'off',
    },
  },
  {
    files: ['src/**/*.ts', 'sandbox/**/*.ts', 'e2e/**/*.ts'],
    languageOptions: { parserOptions: { projectService: true, tsconfigRootDir: import.meta.dirname } },
    rules: {
      '@typescript-eslint/no-floating-promises': 'error',
      '@typescript-eslint/no-misused-promises': ['error', { checksVoidReturn: false }],
      '@typescript-eslint/await-thenable': 'error',
      '@typescript-eslint/switch-exhaustiveness-check': [
        'error',
        { considerDefaultExhaustiveForUnions: true, requireDefaultForNonUnion: false },
      ],
    },
  },
  {
    files: ['src/**/*.ts'],
    ignores: ['**/*.test.ts', '**/testing/**'],
    rules: {
      // A missing value would read "undefined", on a screen or in a request.
      '@typescript-eslint/restrict-template-expressions': [
        'error',
        { allowAny: true, allowArray: true, allowBoolean: true, allowNumber: true, allowNullish: false },
      ],
    },
  },
  {
    rules: {
      eqeqeq: ['error', 'always', { null: 'ignore' }],
      'no-console': ['error', { allow: ['warn', 'error'] }],
      '@typescript-eslint/consistent-type-imports': 'error',
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', varsIgnorePattern: '^_' }],
      'no-restricted-syntax': [
        'error',
        {
          selector: 'PropertyDefinition > PrivateIdentifier',
          message: 'A reactive object cannot reach #private fields.',
        },
        {
          selector: 'ObjectExpression > SpreadElement > ObjectExpression',
          message: 'Write the fields directly: a spread literal hides misspelt fields from the type check.',
        },
        {
          selector:
            "CallExpression[arguments.0.name='ParamService'] > ObjectExpression > [key.name='myParam']",
          message: myParam.message,
        },
      ],
    },
  },
  {
    plugins: { zolt: { rules: { 'import-borders': importBorders } } },
    rules: { 'zolt/import-borders': 'error' },
  },
  { files: ['src/**'], ignores: ['src/platform/**'], rules: restricted([noPlugins]) },
  {
    files: ['src/**'],
    ignores: ['src/core/browser/**', '**/*.test.ts'],
    rules: { 'no-restricted-properties': ['error', myParam] },
  },
  {
    files: ['src/**'],
    ignores: ['src/{platform,core,services,account}/**', '**/*.test.ts', '**/testing/**'],
    rules: {
      'no-restricted-properties': ['error', myParam, ...accountCalls, marketStatus],
      '@typescript-eslint/no-restricted-imports': [
        'error',
        {
          patterns: [
            noPlugins,
            {
              regex: '^@/services',
              importNames: ['outcomeOf'],
              message: 'Send it with `send` of account/send.ts, which first reads again what it rests on.',
            },
          ],
        },
      ],
    },
  },
  {
    files: ['sandbox/**'],
    rules: restricted([
      {
        regex: '^(@|(\\.\\./)+src)/(?!core/constants)',
        message: "The practice broker may know the app's constants and nothing else of it.",
      },
    ]),
  },
  { files: ['scripts/**', 'sandbox/**', 'e2e/**'], rules: { 'no-console': 'off' } },
  prettier,
)
