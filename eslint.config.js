import prettier from 'eslint-config-prettier'
import vue from 'eslint-plugin-vue'
import ts from 'typescript-eslint'

/** Imports run one way: a folder may use those before it and its own row, never those after it. */
const layers = [['platform'], ['ui'], ['core', 'market'], ['services'], ['feed', 'exchange']]
const restricted = (patterns) => ({ '@typescript-eslint/no-restricted-imports': ['error', { patterns }] })
const noWayAround = {
  regex: '^(\\.\\./)+(platform|ui|core|market|services|feed|exchange)/',
  message: 'Import other folders as @/folder/…',
}
const noPlugins = {
  regex: '^(@capacitor|@aparajita/|cordova-)',
  message: 'Only platform/ knows the phone. Give it the small interface that you need.',
}
const borders = layers.flatMap((names, i) =>
  names.map((name) => ({
    files: [`src/${name}/**`],
    rules: restricted([
      {
        regex: `^@/(?!(${layers
          .slice(0, i + 1)
          .flat()
          .join('|')})(/|$))`,
        allowTypeImports: true,
        message: 'This folder lies below the one you import. Only "import type" may look ahead.',
      },
      noWayAround,
      ...(name === 'platform' ? [] : [noPlugins]),
    ]),
  })),
)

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
      ],
    },
  },
  { files: ['src/**'], rules: restricted([noWayAround, noPlugins]) },
  ...borders,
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
