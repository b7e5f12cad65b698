import { reactive } from 'vue'
import { guardMethods } from './guard'

/**
 * Base of everything that a view shows. Inside its methods `this` is the reactive object, so a plain assignment
 * from a timer, a reply or a socket shows at once, and every method is guarded. A concern of a screen that has
 * fields of its own is a Model too.
 */
export abstract class Model {
  constructor() {
    for (
      let at: object = new.target.prototype;
      at !== Model.prototype;
      at = Object.getPrototypeOf(at) as object
    )
      guardMethods(at)
    return reactive(this) as this
  }
}
