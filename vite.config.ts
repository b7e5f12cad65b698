import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'
import { singleIcons } from './scripts/single-icons.ts'

const path = (relative: string) => fileURLToPath(new URL(relative, import.meta.url))

/** Everything under these paths is answered by the practice broker. */
const broker = '^/(gateway|content|broadcast|socket\\.io|pages|control)(/|$|\\?)'
const brokerAddress = `http://127.0.0.1:${process.env.BROKER_PORT ?? '8101'}`

export default defineConfig({
  plugins: [vue(), singleIcons()],
  resolve: {
    // The screen stack is our own; Ionic only asks the router's module for three names.
    alias: { '@': path('./src'), 'vue-router': path('./src/ui/no-router.ts') },
  },
  build: {
    target: 'es2022',
    chunkSizeWarningLimit: 900,
    rolldownOptions: {
      // The first screens have routes like all others, and come with the first file on purpose.
      checks: { ineffectiveDynamicImport: false },
      // These packages only define things; what nobody asks for can go.
      treeshake: {
        moduleSideEffects: (id) =>
          id.endsWith('.css') || !/\/(@ionic|ionicons)\/|\/ui\/components\/index\.ts$/.test(id),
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
    hmr: { overlay: false },
    proxy: { [broker]: { target: brokerAddress, ws: true, changeOrigin: false } },
  },
  test: {
    include: ['src/**/*.test.ts', 'sandbox/**/*.test.ts', 'scripts/**/*.test.ts', 'e2e/clients/**/*.test.ts'],
    environment: 'node',
    server: { deps: { inline: [/@ionic/] } },
    testTimeout: 30_000,
    hookTimeout: 60_000,
  },
})
