import { fileURLToPath } from 'node:url'
import { mergeConfig, type Plugin } from 'vite'
import app from '../../vite.config.ts'

const emptyScreen: Plugin = {
  name: 'empty-screen',
  transform(code, id) {
    if (!id.endsWith('/src/main.ts')) return
    const route = fileURLToPath(new URL('empty-screen/route.ts', import.meta.url))
    return { code: `${code}\nimport ${JSON.stringify(route)}`, map: null }
  },
}

/** The build that `npm run bench` measures: the app plus an empty screen, which no other build contains. */
export default mergeConfig(app, { plugins: [emptyScreen] })
