/** One way of making each of a service's calls. A call that is missing here is a type error. */
export type Calls<Service> = {
  [
    Name in keyof Service as Service[Name] extends (...given: never[]) => Promise<unknown> ? Name : never
  ]: () => Promise<unknown>
}
