import type { Plugin } from 'vite'

/** Returns what is wrong with the settings of a release build; an empty list when nothing is. */
export function problemsOfSettings(env: Record<string, string | undefined>) {
  const problems = ['VITE_ZOLT_SERVER', 'VITE_ZOLT_API_KEY']
    .filter((name) => !env[name]?.trim())
    .map((name) => `${name} is not set.`)
  if (env.VITE_ZOLT_SERVER?.trim() && !/^https:\/\/[^/]/.test(env.VITE_ZOLT_SERVER))
    problems.push('VITE_ZOLT_SERVER must begin with https:// because phones refuse plain connections.')
  if (env.VITE_ZOLT_SSO_TOKEN && env.VITE_ZOLT_SDK !== 'true')
    problems.push(
      'VITE_ZOLT_SSO_TOKEN would be published with the app, and only a VITE_ZOLT_SDK build uses it.',
    )
  return problems
}

/**
 * What the phone shows when its web view is too old for the app, or can't load it (`server.errorPath`). It must work in
 * any web view, and take away the opening picture, which would cover it.
 */
const outdatedPage = `<!doctype html>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>Zolt</title>
<body style="margin: 0; padding: 96px 24px; font: 16px/1.5 sans-serif; color: #303243; background: #fff">
<h1 style="font-size: 22px">Zolt cannot start on this phone</h1>
<p>The part of the phone that shows the app is out of date.</p>
<p>Android: update <a href="market://details?id=com.google.android.webview">Android System WebView</a> and Chrome in the
Play Store, then open Zolt again.</p>
<p>iPhone: update the system under Settings, General, Software Update.</p>
<script>
var plugins = window.Capacitor && window.Capacitor.Plugins
if (plugins && plugins.SplashScreen) plugins.SplashScreen.hide()
</script>
`

/** The files of the simulated device. */
export const simulatedModule = /\/src\/platform\/simulated\//
const browserDatabase = /sql-wasm|sqlite-worker/
const practiceTexts = ['window.phone', 'Right finger', 'practice-key']

/** Makes `vite build --mode release` fail on unsound settings, or when the output holds anything meant for practice. */
export function releaseBuild(): Plugin {
  return {
    name: 'release-build',
    apply: (_, { command, mode }) => command === 'build' && mode === 'release',

    configResolved({ env, logger }) {
      const problems = problemsOfSettings(env)
      if (problems.length) throw new Error(`The release build was refused:\n${problems.join('\n')}`)
      if (env.VITE_ZOLT_SSO_TOKEN)
        logger.warn(
          'VITE_ZOLT_SSO_TOKEN can be read by everybody who has the app. Let the host app pass a token.',
        )
    },

    generateBundle(_, bundle) {
      this.emitFile({ type: 'asset', fileName: 'outdated.html', source: outdatedPage })
      const found = Object.values(bundle).flatMap((file) => {
        if (file.type !== 'chunk') return browserDatabase.test(file.fileName) ? [file.fileName] : []
        const modules = Object.entries(file.modules)
          .filter(([id, { renderedExports }]) => simulatedModule.test(id) && renderedExports.length > 0)
          .map(([id]) => id)
        const texts = practiceTexts.filter((text) => file.code.includes(text))
        return [...modules, ...texts].map((what) => `${file.fileName} contains ${what}`)
      })
      if (found.length)
        this.error(`Choose simulated code with a top-level \`onPhone ? a : b\`:\n${found.join('\n')}`)
    },
  }
}
