// npm run bench: the benchmarks, one after the other. Their figures are meaningful only on an idle machine.
// `npm run bench -- feed` runs those whose file name contains the word.
import { join } from 'node:path'
import { finish, needBuilt, needChromium, needPackages, root, run, tool } from './setup.mjs'

async function bench() {
  await needPackages()
  const env = { CHROMIUM: await needChromium(), APP_DIR: join(root, '.practice', 'bench') }
  await needBuilt(env.APP_DIR, '--config', 'e2e/speed/vite.config.ts')
  const args = [tool('@playwright/test/cli.js'), 'test', '--config=e2e/speed', ...process.argv.slice(2)]
  process.exitCode = (await run(process.execPath, args, { env, show: true })).code
}

bench().catch(finish)
