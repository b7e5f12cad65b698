import { unzipSync } from 'fflate'
import initSqlJs, { type Database, type SqlValue } from 'sql.js'
import type { Phone } from './phone'

/** A plugin's rejection. Most give only a message. */
const fail = (message: string, code?: string): never => {
  throw Object.assign(new Error(message), { code })
}

type Method = (options: never) => unknown
export type Plugins = Record<string, Record<string, Method>>

/** The app needs no answer of these. */
const silent = (...names: string[]) => Object.fromEntries(names.map((name) => [name, () => undefined]))

/** Answers the calls of the plugins' methods as their Java, Kotlin and Swift sources do. */
export async function pluginsOf(phone: Phone): Promise<Plugins> {
  const { state, isIos } = phone
  const stateOf = (permission: string) => ({
    [permission]: phone.permitted.has(permission) ? 'granted' : 'prompt',
  })
  let dialogs = 0
  /** Android pauses the app under a dialog of the system. */
  async function show<T>(dialog: Promise<T>) {
    if (!isIos && !dialogs++) void phone.fire('App', 'pause')
    try {
      return await dialog
    } finally {
      if (!isIos && !--dialogs) void phone.fire('App', 'resume')
    }
  }
  let isAsking = false
  let closeFinger = () => {}
  /** For a question Android closes the finger's dialog, and it drops others that come before the answer. */
  async function ask(permission: string) {
    if (phone.permitted.has(permission) || isAsking) return
    isAsking = !isIos
    if (!isIos) closeFinger()
    await show(state.user)
    isAsking = false
    phone.permitted.add(permission)
  }
  return {
    Preferences: {
      get: ({ key }: { key: string }) => ({ value: phone.stored.get(key) ?? null }),
      set: ({ key, value }: { key: string; value: string }) => void phone.stored.set(key, value),
      remove: ({ key }: { key: string }) => void phone.stored.delete(key),
      keys: () => ({ keys: [...phone.stored.keys()] }),
      clear: () => phone.stored.clear(),
    },
    Device: {
      getInfo: () => ({
        name: 'Test phone',
        model: isIos ? 'iPhone14,5' : 'Redmi Note 9',
        platform: phone.system,
        operatingSystem: phone.system,
        osVersion: isIos ? '18.1' : '13',
        manufacturer: isIos ? 'Apple' : 'Xiaomi',
        isVirtual: false,
        webViewVersion: isIos ? '18.1' : '140.0.7339.51',
      }),
      getId: () => ({ identifier: 'a1b2c3d4e5f60718' }),
      getBatteryInfo: () => ({ batteryLevel: 0.5, isCharging: false }),
      getLanguageCode: () => ({ value: 'en' }),
      getLanguageTag: () => ({ value: 'en-IN' }),
    },
    App: {
      // The build number is the stores' own count of uploads.
      getInfo: () => ({ name: 'Zolt', id: 'app.zolt', build: '1', version: '2.0.0' }),
      getState: () => ({ isActive: true }),
      exitApp: () => (isIos ? fail('not implemented', 'UNIMPLEMENTED') : void (state.hasExited = true)),
    },
    Network: { getStatus: () => ({ connected: true, connectionType: 'wifi' }) },
    SystemBars: silent('setStyle', 'show', 'hide'),
    SplashScreen: {
      show: () => void (state.isSplashGone = false),
      hide: () => void (state.isSplashGone = true),
    },
    Keyboard: {
      ...silent('hide'),
      getResizeMode: () => (isIos ? { mode: 'native' } : fail('not implemented', 'UNIMPLEMENTED')),
    },
    Console: silent('log'),
    ScreenOrientation: {
      ...silent('unlock'),
      lock: async ({ orientation }: { orientation: 'portrait' | 'landscape' }) => {
        const { width, height } = phone.page.viewportSize()!
        const mustTurn = width > height !== (orientation === 'landscape')
        if (mustTurn) await phone.page.setViewportSize({ width: height, height: width })
      },
    },
    TextZoom: silent('set'),
    KeepAwake: silent('keepAwake', 'allowSleep'),
    FirebaseAnalytics: silent('setUserId', 'setUserProperty', 'setCurrentScreen', 'logEvent', 'setEnabled'),
    FirebaseCrashlytics: silent('setUserId', 'setEnabled'),
    FirebaseMessaging: {
      checkPermissions: () => stateOf('receive'),
      requestPermissions: () => ask('receive').then(() => stateOf('receive')),
      ...silent('subscribeToTopic', 'unsubscribeFromTopic'),
      getToken: () => ({ token: 'registration-1' }),
    },
    LocalNotifications: silent('registerActionTypes'),
    Geolocation: {
      checkPermissions: () => stateOf('coarseLocation'),
      getCurrentPosition: async () => {
        await ask('coarseLocation')
        return { timestamp: Date.now(), coords: { latitude: 19.07, longitude: 72.87 } }
      },
    },
    BiometricAuthNative: {
      checkBiometry: () => ({
        isAvailable: true,
        strongBiometryIsAvailable: true,
        biometryType: isIos ? 2 : 3,
        biometryTypes: [isIos ? 2 : 3],
        deviceIsSecure: true,
        reason: '',
        code: '',
        strongReason: '',
        strongCode: '',
      }),
      // A finger takes its time. Until then the app has heard of the notification that has started it.
      internalAuthenticate: () =>
        show(
          new Promise<void>((resolve, reject) => {
            closeFinger = () => reject(Object.assign(new Error('Cancel'), { code: 'systemCancel' }))
            void state.user.then(() => setTimeout(resolve, 1000))
          }),
        ),
    },
    Share: {
      canShare: () => ({ value: true }),
      share: (what: { url?: string; files?: string[] }) => {
        const file = what.url?.startsWith('file:') && phone.files.get(what.url)
        if (file === undefined) fail('Failed to find configured root')
        state.shared = { ...what, file: file || undefined }
        return { activityType: 'com.example.mail' }
      },
    },
    Filesystem: filesystem(phone),
    CapacitorSQLite: await databases(phone),
  }
}

const filesystem = ({ files, isIos }: Phone): Plugins[string] => {
  const missing = () => fail('Operation failed because file does not exist.', 'OS-PLUG-FILE-0008')
  /** A path can't leave its directory. Android 12 refuses full addresses that don't begin in the folder for files. */
  const address = ({ path, directory }: { path: string; directory?: string }) => {
    if (directory) return `file:///${directory.toLowerCase()}/${path}`
    if (isIos || path.startsWith('file:///files/')) return new URL(path).href
    return fail('Missing the following permissions in AndroidManifest.xml')
  }
  return {
    writeFile: (file: { path: string; directory: string; data: string }) => {
      files.set(address(file), Buffer.from(file.data, 'base64'))
      return { uri: address(file) }
    },
    readdir: (folder: { path: string; directory: string }) => ({
      files: [...files.keys()]
        .filter((file) => file.startsWith(address(folder)))
        .map((file) => ({ name: file.split('/').at(-1), type: 'file' })),
    }),
    stat: (file: { path: string }) => ({ size: files.get(address(file))?.length ?? missing() }),
    rename: ({ from, to }: { from: string; to: string }) => {
      const old = address({ path: from })
      // An iPhone makes room before it looks for the file.
      if (isIos) files.delete(address({ path: to }))
      files.set(address({ path: to }), files.get(old) ?? missing())
      files.delete(old)
    },
    deleteFile: (file: { path: string; directory?: string }) =>
      void (files.delete(address(file)) || missing()),
  }
}

async function databases(phone: Phone): Promise<Plugins[string]> {
  const { files, isIos } = phone
  const { Database: Engine } = await initSqlJs()
  const connections = new Map<string, Database | undefined>()
  const address = (name: string) => `file:///${isIos ? 'data' : 'databases'}/${name}SQLite.db`
  const opened = (name: string) =>
    connections.get(name) ?? fail(`Query: No available connection for database ${name}`)
  function shut(name: string) {
    const open = connections.get(name)
    const isOpen = connections.delete(name)
    try {
      if (open) files.set(address(name), Buffer.from(open.export()))
    } catch {
      // A damaged file stays as it is.
    }
    open?.close()
    return isOpen
  }
  phone.closeDatabases = () => [...connections.keys()].forEach(shut)

  interface Named {
    database: string
  }
  return {
    createConnection: ({ database }: Named) =>
      connections.has(database)
        ? fail(`CreateConnection: Connection ${database} already exists`)
        : void connections.set(database, undefined),
    closeConnection: ({ database }: Named) => {
      if (!shut(database) && !isIos) fail(`CloseConnection: No available connection for database ${database}`)
    },
    open: ({ database }: Named) => void connections.set(database, new Engine(files.get(address(database)))),
    getUrl: ({ database }: Named) => ({ url: address(database) }),
    isDatabase: ({ database }: Named) => ({
      result: connections.has(database) || files.has(address(database)),
    }),
    query: ({ database, statement, values }: Named & { statement: string; values: SqlValue[] }) => {
      const prepared = opened(database).prepare(statement, values)
      const rows = []
      while (prepared.step()) rows.push(prepared.getAsObject())
      prepared.free()
      return { values: isIos && rows[0] ? [{ ios_columns: Object.keys(rows[0]) }, ...rows] : rows }
    },
    executeSet: ({ database, set }: Named & { set: { statement: string; values: SqlValue[] }[] }) => {
      const open = opened(database)
      let changes = 0
      open.run('BEGIN')
      try {
        for (const { statement, values } of set) {
          open.run(statement, values)
          changes += open.getRowsModified()
        }
        open.run('COMMIT')
      } catch (error) {
        open.run('ROLLBACK')
        fail(`ExecuteSet: ${(error as Error).message}`)
      }
      return { changes: { changes, lastId: 0, values: [] } }
    },
    getFromHTTPRequest: async ({ url }: { url: string }) => {
      phone.state.isDownloading = true
      await phone.state.network
      const reply = await fetch(phone.broker.url + new URL(url).pathname)
      if (!reply.ok)
        fail(`GetFromHTTPRequest: No file to download. Server replied HTTP code: ${reply.status}`)
      const entries = unzipSync(new Uint8Array(await reply.arrayBuffer()))
      if (isIos && Object.keys(entries).some((name) => files.has(`file:///temporary/${name}`)))
        fail('GetFromHTTPRequest: Download from HTTP failed: A file with the same name already exists.')
      for (const [name, bytes] of Object.entries(entries))
        if (name.endsWith('.db')) files.set(address(name.replace(/(SQLite)?\.db$/, '')), Buffer.from(bytes))
    },
  }
}
