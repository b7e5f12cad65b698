import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'

export type System = 'android' | 'ios'

const folder = (name: string) => join('node_modules', name)
const read = (...path: string[]) => readFileSync(join(...path), 'utf8')
const filesIn = (name: string) =>
  readdirSync(folder(name), { recursive: true, encoding: 'utf8' })
    .filter((file) => !/(^|\/)([Tt]ests?|androidTest|node_modules)\//.test(file))
    .map((file) => join(folder(name), file))

const { dependencies } = JSON.parse(read('package.json')) as { dependencies: Record<string, string> }
const names = Object.keys(dependencies).filter((name) => name !== '@capacitor/core')
const plugins = names.filter((name) => 'capacitor' in JSON.parse(read(folder(name), 'package.json')))
const olderPlugins = names.filter((name) => name.startsWith('cordova-plugin-'))

interface Header {
  name: string
  methods: { name: string; rtype: 'promise' | 'callback' | 'none' }[]
}

/** What each system's sources say of a plugin: its name, and its methods with the way in which they answer. */
const spoken = {
  android: {
    file: /\.(java|kt)$/,
    plugin: /@CapacitorPlugin\b/,
    name: (text: string) =>
      /@CapacitorPlugin\s*\([^)]*?name\s*=\s*"([^"]+)"/.exec(text)?.[1] ??
      /class (\w+?)(Plugin)?\b/.exec(text)?.[1],
    methods: (text: string) =>
      [...text.matchAll(/@PluginMethod(?:\(([^)]*)\))?[^]{0,200}?(?:void|fun)\s+(\w+)\s*\(/g)].map(
        ([, type, name]) => [name, type],
      ),
  },
  ios: {
    file: /\.(swift|m)$/,
    plugin: /pluginMethods|^CAP_PLUGIN\(/m,
    name: (text: string) => (/jsName = "([^"]+)"/.exec(text) ?? /CAP_PLUGIN\(\w+, "([^"]+)"/.exec(text))?.[1],
    // They are written in three ways: name: "x"; .init(#selector(x)); and Objective-C's macro.
    methods: (text: string) =>
      [
        ...text.matchAll(
          /(?:CAPPluginMethod|\.init)\(name: "(\w+)", returnType: (\w+)|\.init\(#selector\((\w+)|CAP_PLUGIN_METHOD\((\w+), (\w+)/g,
        ),
      ].map(([, name, type, selected, named, kind]) => [name ?? selected ?? named, type ?? kind]),
  },
}

/** Every plugin has these. */
const common: Header['methods'] = [
  { name: 'addListener', rtype: 'callback' },
  { name: 'removeListener', rtype: 'none' },
  { name: 'removeAllListeners', rtype: 'promise' },
  { name: 'checkPermissions', rtype: 'promise' },
  { name: 'requestPermissions', rtype: 'promise' },
]

/** The phone's plugins as its sources have them: a call of a method that an update has renamed fails here too. */
function headersOf(system: System): Header[] {
  const { file, plugin, name, methods } = spoken[system]
  const core = system === 'android' ? '@capacitor/android' : '@capacitor/ios'
  return [core, ...plugins]
    .flatMap(filesIn)
    .filter((path) => file.test(path))
    .map((path) => read(path))
    .filter((text) => plugin.test(text) && name(text))
    .map((text) => {
      const own = methods(text).map(([method = '', type = '']) => ({
        name: method,
        rtype: /CALLBACK/i.test(type)
          ? ('callback' as const)
          : /NONE/i.test(type)
            ? ('none' as const)
            : ('promise' as const),
      }))
      const missing = common.filter((each) => !own.some((method) => method.name === each.name))
      return { name: name(text)!, methods: [...own, ...missing] }
    })
}

/** The scripts of the plugins of the older kind, and the list by which they find their place in the page. */
function olderScripts(system: System) {
  const other = system === 'android' ? 'ios' : 'android'
  const modules = olderPlugins.flatMap((plugin) => {
    const xml = read(folder(plugin), 'plugin.xml').replace(
      new RegExp(`<platform name="(${other}|browser|windows|osx|electron)">[^]*?</platform>`, 'g'),
      '',
    )
    return [...xml.matchAll(/<js-module([^>]*?)(?:\/>|>([^]*?)<\/js-module>)/g)].map(
      ([, head = '', places = '']) => {
        const [, file = ''] = /src="([^"]+)"/.exec(head) ?? []
        const id = `${plugin}.${/name="([^"]+)"/.exec(head)?.[1] ?? file.replace(/.*\/|\.js$/g, '')}`
        const targets = (kind: string) =>
          [...places.matchAll(new RegExp(`<${kind} target="([^"]+)"`, 'g'))].map(([, target]) => target)
        const code = `cordova.define("${id}", function(require, exports, module) {\n${read(folder(plugin), file)}\n});`
        return {
          id,
          code,
          clobbers: targets('clobbers'),
          merges: targets('merges'),
          runs: places.includes('<runs'),
        }
      },
    )
  })
  // What is added to a global name comes after what makes it.
  const list = [
    ...modules.filter((each) => each.clobbers.length),
    ...modules.filter((each) => !each.clobbers.length),
  ]
  const entries = list.map(({ code: _, ...entry }) => ({ ...entry, file: '', pluginId: '' }))
  return [
    read(folder('@capacitor/core'), 'cordova.js'),
    `cordova.define('cordova/plugin_list', function(require, exports, module) { module.exports = ${JSON.stringify(entries)}; });`,
    ...modules.map(({ code }) => code),
  ]
}

const bridges = {
  android: ['@capacitor/android', 'capacitor/src/main/assets/native-bridge.js'],
  ios: ['@capacitor/ios', 'Capacitor/Capacitor/assets/native-bridge.js'],
} as const

/** What the native side puts into the page before the app's own scripts. */
export function nativeScripts(system: System, origin: string) {
  const headers = headersOf(system)
  const proxies = headers.map(({ name, methods }) => {
    const calls = methods
      .filter((method) => !/^(add|remove)Listener$/.test(method.name))
      .map(({ name: method, rtype }) =>
        rtype === 'promise'
          ? `t['${method}']=function(o){return w.Capacitor.nativePromise('${name}','${method}',o)};`
          : `t['${method}']=function(o,c){return w.Capacitor.nativeCallback('${name}','${method}',o,c)};`,
      )
    return `(function(w){var t=(w.Capacitor.Plugins['${name}']={});t.addListener=function(e,c){return w.Capacitor.addListener('${name}',e,c)};${calls.join('')}})(window);`
  })
  const [owner, file] = bridges[system]
  return [
    `window.Capacitor={DEBUG:false,isLoggingEnabled:false,Plugins:{}};window.WEBVIEW_SERVER_URL='${origin}';`,
    read(folder(owner), file),
    ...proxies,
    `window.Capacitor.PluginHeaders=${JSON.stringify(headers)};`,
    ...olderScripts(system),
  ].join('\n')
}
