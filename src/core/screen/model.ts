import { reactive } from 'vue'
import { guardMethods } from './guard'

/**
 * Base of everything that a view shows. Inside its methods `this` is the reactive object, so a plain assignment
 * from a timer, a reply or a socket shows at once. Every method is guarded, and bound: a view may hand one on as
 * it is (`@click="page.open"`, `:off="page.isOff"`). A concern of a screen that has fields of its own is a Model too.
 */
export abstract class Model {
  constructor() {
    const self = reactive(this) as this
    for (
      let at: object = new.target.prototype;
      at !== Model.prototype;
      at = Object.getPrototypeOf(at) as object
    ) {
      guardMethods(at)
      for (const [name, { value }] of Object.entries(Object.getOwnPropertyDescriptors(at)))
        if (typeof value === 'function' && name !== 'constructor' && !Object.hasOwn(this, name))
          Object.defineProperty(this, name, { value: value.bind(self), writable: true, configurable: true })
    }
    return self
  }
}
