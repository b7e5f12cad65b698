// npm run bench: the measurements, one after the other. They mean something only on a machine that does nothing else.
// `npm run bench -- feed` runs those whose file name holds the word.
import { join } from 'node:path'
import { finish, needBuilt, needChromium, needPackages, root, run, tool } from './setup.mjs'

async function bench() {
  await needPackages()
  const env = { CHROMIUM: await needChromium(), APP_DIR: join(root, '.practice', 'bench') }
  await needBuilt(env.APP_DIR)
  const args = [tool('@playwright/test/cli.js'), 'test', '--config=e2e/speed', ...process.argv.slice(2)]
  process.exitCode = (await run(process.execPath, args, { env, show: true })).code
}

bench().catch(finish)
