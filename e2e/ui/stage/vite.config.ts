import { fileURLToPath } from 'node:url'
import { defineConfig, mergeConfig } from 'vite'
import app from '../../../vite.config'

const path = (relative: string) => fileURLToPath(new URL(relative, import.meta.url))

/** Builds the stage, a small page on which the browser roads try screens and overlays. No part of the app. */
export default mergeConfig(
  app,
  defineConfig({
    root: path('.'),
    publicDir: false,
    // The real state brings half the app along; the roads need its bus.
    resolve: { alias: [{ find: '@/core/state', replacement: path('./state.ts') }] },
    build: { outDir: process.env.STAGE_DIR ?? path('../../../.practice/stage'), emptyOutDir: true },
  }),
)
