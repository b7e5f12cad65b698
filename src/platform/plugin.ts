import { registerPlugin, type PluginListenerHandle } from '@capacitor/core'
import { PlatformError } from './error'
import { onPhone } from './runtime'

/** Runs one piece of work of a plugin or of the browser; whatever it throws comes out as a `PlatformError`. */
export async function guarded<T>(work: () => T | Promise<T>): Promise<T> {
  try {
    return await work()
  } catch (cause) {
    throw PlatformError.from(cause)
  }
}

/**
 * Loads a plugin when it is first needed and uses it.
 * The module is handed on, never the plugin itself: a plugin answers to every name, so `await` would call its `then`.
 */
export function plugin<Module, T>(
  load: () => Promise<Module>,
  use: (module: Module) => T | Promise<T>,
): Promise<T> {
  return guarded(async () => use(await load()))
}

/** Plugins of the older kind put themselves into global names, which are there when the system says so. */
const olderPlugins = onPhone
  ? new Promise<void>((resolve) => document.addEventListener('deviceready', () => resolve(), { once: true }))
  : undefined

export const olderPlugin = <T>(use: () => T | Promise<T>): Promise<T> =>
  guarded(async () => {
    await olderPlugins
    return use()
  })

/**
 * Stands for the import of a plugin of which only the native part is wanted: the package's own script would bring
 * a browser's version along, which needs another big library.
 */
export function nativePart<Name extends string, Plugin>(name: Name): () => Promise<Record<Name, Plugin>> {
  const module = { [name]: registerPlugin<Plugin>(name) } as Record<Name, Plugin>
  return async () => module
}

/** Listens to a plugin's event. The answer ends it, also while the plugin is still being loaded. */
export function pluginEvent<Module>(
  load: () => Promise<Module>,
  listen: (module: Module) => Promise<PluginListenerHandle>,
): () => void {
  const handle = plugin(load, listen)
  handle.catch((error: PlatformError) => console.warn('A phone event can not be heard:', error.message))
  return () =>
    void handle.then(
      (heard) => heard.remove(),
      () => undefined,
    )
}
