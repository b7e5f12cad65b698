import { build } from 'vite'
import { afterEach, expect, test, vi } from 'vitest'
import { problemsOfSettings, simulatedModule } from './release-build.ts'

const gateway = { VITE_ZOLT_SERVER: 'https://gateway.example', VITE_ZOLT_API_KEY: 'real-key' }

function buildRelease(settings: Record<string, string>) {
  for (const [name, value] of Object.entries({ ...settings, NODE_ENV: 'production' })) vi.stubEnv(name, value)
  return build({ mode: 'release', logLevel: 'silent', build: { write: false } })
}
afterEach(() => vi.unstubAllEnvs())

test.each([
  [{ ...gateway, VITE_ZOLT_API_KEY: ' ' }, ['VITE_ZOLT_API_KEY']],
  [{ ...gateway, VITE_ZOLT_SERVER: 'http://gateway.example' }, ['VITE_ZOLT_SERVER']],
  [{ ...gateway, VITE_ZOLT_SSO_TOKEN: 'secret' }, ['VITE_ZOLT_SSO_TOKEN']],
  [{ ...gateway, VITE_ZOLT_SSO_TOKEN: 'secret', VITE_ZOLT_SDK: 'true' }, []],
])('with the settings %o a release build objects to %o', (env, names) => {
  expect(problemsOfSettings(env).map((problem) => problem.split(' ')[0])).toEqual(names)
})

test('a release build fails without a server', async () => {
  await expect(buildRelease({ ...gateway, VITE_ZOLT_SERVER: '' })).rejects.toThrow('VITE_ZOLT_SERVER')
})

test('the check of the output knows where the simulated device lies', () => {
  const files = Object.keys(import.meta.glob('/src/**/simulated-*.ts'))
  expect(files).toContainEqual(expect.stringContaining('simulated-device'))
  expect(files.filter((file) => !simulatedModule.test(file))).toEqual([])
})

// The build checks its own output and rejects when it finds practice code.
test('a release build holds no simulated device and no practice key', { timeout: 180_000 }, async () => {
  await expect(buildRelease(gateway)).resolves.toHaveProperty('output')
})
