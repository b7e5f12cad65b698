import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'
import { devSignIn } from './scripts/dev-sign-in.ts'
import { releaseBuild } from './scripts/release-build.ts'
import { singleIcons } from './scripts/single-icons.ts'

const path = (relative: string) => fileURLToPath(new URL(relative, import.meta.url))

/** Everything under these paths is proxied to the practice broker. */
const broker = '^/(gateway|content|broadcast|socket\\.io|pages|control)(/|$|\\?)'
const brokerAddress = `http://127.0.0.1:${process.env.BROKER_PORT ?? '8101'}`

/**
 * The files that re-export or call triple DES and that the first screens import. They are declared free of side effects,
 * which keeps the library out of the first download, so they must have none. `e2e/shell/start.spec.ts` checks the result.
 */
const leadsToCipher =
  /\/src\/(core\/(common|crypto)|market(\/links)?)\/(index|common-methods|crypto-helper|trading-method|configured-links|triple-des(-text)?)\.ts$/

/**
 * Files that only declare constants and functions. Declared free of side effects, each of them is downloaded with
 * the first screen that uses it, not with the index file that re-exports it.
 */
const onlyDeclares =
  /\/src\/((core\/(common|constants|widgets)|market|services\/gateway)\/([\w-]+\/)?[\w.-]+|core\/(browser\/speech-service|dialogs\/loader)|ui\/overlays\/(busy|coach-mark))\.(ts|vue)$/

export default defineConfig({
  // All settings come from the environment. `npm run phone` puts those of phone/.env there.
  envDir: false,
  plugins: [vue(), devSignIn(), singleIcons(), releaseBuild()],
  resolve: {
    // The screen stack is our own; Ionic imports only three names from the router.
    alias: { '@': path('./src'), 'vue-router': path('./src/ui/no-router.ts') },
  },
  build: {
    target: 'es2022',
    chunkSizeWarningLimit: 900,
    // The list of the scripts that each screen imports would be 10 kB of the first download. The app's files lie on the
    // phone, where finding them one after the other costs nothing.
    modulePreload: {
      resolveDependencies: (_, files, { hostType }) =>
        hostType === 'html' ? files : files.filter((file) => file.endsWith('.css')),
    },
    // Minifying strips the libraries' licence texts, which must ship with them.
    license: { fileName: 'licenses.md' },
    rolldownOptions: {
      // jsPDF imports these only to draw HTML and SVG, which the app never asks of it.
      external: ['html2canvas', 'canvg'],
      // The first screens have routes like all others, and come with the first file on purpose.
      checks: { ineffectiveDynamicImport: false },
      // These modules have no side effects, so their unused exports can be dropped.
      treeshake: {
        moduleSideEffects: (id) =>
          id.endsWith('.css') ||
          !(
            /\/(@ionic|ionicons)\/|\/ui\/components\/index\.ts$/.test(id) ||
            leadsToCipher.test(id) ||
            onlyDeclares.test(id)
          ),
      },
      // Class names go into the error log, so they survive minifying.
      output: {
        minify: {
          compress: { keepNames: { class: true, function: false } },
          mangle: { keepNames: { class: true, function: false } },
        },
      },
    },
  },
  worker: { format: 'es' },
  server: {
    host: '127.0.0.1',
    port: Number(process.env.PORT ?? 8100),
    strictPort: true,
    proxy: { [broker]: { target: brokerAddress, ws: true, changeOrigin: false } },
  },
  test: {
    include: ['src/**/*.test.ts', 'sandbox/**/*.test.ts', 'scripts/**/*.test.ts', 'e2e/clients/**/*.test.ts'],
    environment: 'node',
    server: { deps: { inline: [/@ionic/] } },
    testTimeout: 30_000,
    // Like the browser tests: some wait for the practice broker's moving market.
    retry: process.env.CI ? 1 : 0,
    hookTimeout: 60_000,
  },
})
