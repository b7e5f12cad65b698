/*
 * Runs the circle check as a process of its own on a small made-up source tree and expects it to
 * name exactly the modules that load each other. The script looks at src/ below its working
 * directory, so the tree and a copy of tsconfig.json go into a temporary folder and the script
 * starts there.
 */
import { spawnSync } from 'node:child_process'
import { copyFileSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'

const view = (script: string) => `<script setup lang="ts">\n${script}\n</script>\n<template><p /></template>`

const sources = {
  'alias-a.ts': "import { b } from '@/alias-b'\nexport const a: number = b",
  'alias-b.ts': "export { a as b } from '@/alias-a'",
  'component.ts': "export { default } from './component.vue'",
  'component.vue': view("import UsedOnlyInTemplate from '@/component'"),
  // These are no circles when the modules load.
  'typed.ts': "import './typed.vue'\nimport './typed-too'\nexport type T = 1",
  'typed-too.ts': "import type { T } from '@/typed'\nexport const t: T = 1",
  'typed.vue': view("import type { T } from '@/typed'\ndefineProps<{ t: T }>()"),
  'lazy-a.ts': "export const load = () => import('@/lazy-b')",
  'lazy-b.ts': "export { load } from '@/lazy-a'",
}

test('circles through the alias and through views fail the check; type-only and lazy imports do not', () => {
  const cwd = mkdtempSync(join(tmpdir(), 'circles-'))
  // Registered before anything is written, so the folder goes away even when a later step fails.
  onTestFinished(() => rmSync(cwd, { recursive: true }))
  copyFileSync('tsconfig.json', join(cwd, 'tsconfig.json'))
  mkdirSync(join(cwd, 'src'))
  for (const [name, text] of Object.entries(sources)) writeFileSync(join(cwd, 'src', name), text)

  const { status, stderr } = spawnSync(process.execPath, [resolve('scripts/circles.mjs')], {
    cwd,
    encoding: 'utf8',
  })

  // An alias that is not resolved would hide a circle, so this is ruled out first.
  expect(stderr).not.toContain('Unresolved')
  const named = new Set(stderr.match(/(?<=src\/)[\w.-]+/g))
  // The exact list also proves that no typed or lazy module was reported.
  expect([...named].sort()).toEqual(['alias-a.ts', 'alias-b.ts', 'component.ts', 'component.vue'])
  expect(status).toBe(1)
})
