import { resolve } from 'node:path'
import { fileURLToPath } from 'node:url'
import { defineConfig, mergeConfig } from 'vite'
import app from '../../../vite.config'

const path = (relative: string) => fileURLToPath(new URL(relative, import.meta.url))

// Beside the app's build, so that test runs with different builds don't overwrite each other.
const outDir = process.env.APP_DIR
  ? `${resolve(process.env.APP_DIR)}-harness`
  : path('../../../.practice/harness')

/** Builds the harness: a small page on which the tests of e2e/ui drive the screen stack and the overlays. */
export default mergeConfig(
  app,
  defineConfig({
    root: path('.'),
    publicDir: false,
    // The real state imports half the app; the tests need only its event bus.
    resolve: { alias: [{ find: '@/core/state', replacement: path('./state.ts') }] },
    build: { outDir, emptyOutDir: true },
  }),
)
