import { reactive } from 'vue'
import { guardMethods } from './guard'

/**
 * Base class of all state that a view shows. Inside its methods `this` is the reactive object, so a plain assignment
 * from a timer, a response or a socket shows at once. Every method is guarded (see `guardMethods`) and bound, so a view
 * can pass it on as it is (`@click="page.open"`, `:off="page.isOff"`). A part of a screen with its own fields is a
 * Model too.
 */
export abstract class Model {
  constructor() {
    const self = reactive(this) as this
    for (
      let prototype: object = new.target.prototype;
      prototype !== Model.prototype;
      prototype = Object.getPrototypeOf(prototype) as object
    ) {
      guardMethods(prototype)
      for (const [name, { value }] of Object.entries(Object.getOwnPropertyDescriptors(prototype)))
        if (typeof value === 'function' && name !== 'constructor' && !Object.hasOwn(this, name))
          Object.defineProperty(this, name, { value: value.bind(self), writable: true, configurable: true })
    }
    return self
  }
}
