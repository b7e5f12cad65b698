import { fileURLToPath } from 'node:url'
import ts from 'typescript'

// The clients' signatures say what each call resolves with. Responses are checked against those types through the
// compiler's API, so there is no second description of the records that could differ from the first.

const path = (relative: string) => fileURLToPath(new URL(relative, import.meta.url))
const clients = path('../../../src/services/index.ts')
// Not among the shared clients, so that the first download stays small.
const recovery = path('../../../src/services/authentication/recovery.ts')
const { config } = ts.readConfigFile(path('../../../tsconfig.json'), ts.sys.readFile) as { config: unknown }
const { options } = ts.parseJsonConfigFileContent(config, ts.sys, path('../../..'))
const program = ts.createProgram([clients, recovery], {
  ...options,
  incremental: false,
  tsBuildInfoFile: undefined,
})
const checker = program.getTypeChecker()
const file = program.getSourceFile(clients)!
const moduleOf = (source: string) => checker.getSymbolAtLocation(program.getSourceFile(source)!)!

function memberOf(symbol: ts.Symbol, name: string) {
  const member = checker.getExportsOfModule(symbol).find((one) => one.name === name)
  if (!member) throw new Error(`${symbol.name} has no ${name}`)
  return member.flags & ts.SymbolFlags.Alias ? checker.getAliasedSymbol(member) : member
}

/** Returns the places at which a response differs from the call's declared type, each once. */
export function brokenPromises(service: string, call: string, reply: unknown): string[] {
  const functions = service === 'recovery' ? moduleOf(recovery) : memberOf(moduleOf(clients), service)
  const member = memberOf(functions, call)
  const [signature] = checker.getTypeOfSymbolAtLocation(member, file).getCallSignatures()
  const promised = signature && checker.getAwaitedType(signature.getReturnType())
  if (!promised) throw new Error(`${service}.${call} promises nothing`)
  return [...new Set(differences(reply, promised, 'reply'))]
}

const is = (type: ts.Type, flags: ts.TypeFlags) => (type.flags & flags) !== 0
const anything = ts.TypeFlags.Any | ts.TypeFlags.Unknown
const isList = (type: ts.Type) => checker.isArrayType(type) || checker.isTupleType(type)

/** Whether a value has the basic kind of a type; its contents are not checked. */
function isAlike(value: unknown, type: ts.Type): boolean {
  if (is(type, anything)) return true
  if (is(type, ts.TypeFlags.Instantiable)) return isAlike(value, checker.getBaseConstraintOfType(type)!)
  if (type.isUnion()) return type.types.some((one) => isAlike(value, one))
  if (type.isStringLiteral() || type.isNumberLiteral()) return type.value === value
  if (is(type, ts.TypeFlags.Void)) return value === undefined
  if (type.getCallSignatures().length) return typeof value === 'function'
  if (is(type, ts.TypeFlags.Object | ts.TypeFlags.Intersection))
    return typeof value === 'object' && value !== null && Array.isArray(value) === isList(type)
  return [typeof value, String(value)].includes(checker.typeToString(type))
}

function differences(value: unknown, type: ts.Type, at: string): string[] {
  if (is(type, anything)) return []
  // A type that depends on the caller's arguments is checked against its constraint.
  if (is(type, ts.TypeFlags.Instantiable))
    return differences(value, checker.getBaseConstraintOfType(type)!, at)
  if (!isAlike(value, type))
    return [`${at} is ${JSON.stringify(value)?.slice(0, 60)}, not ${checker.typeToString(type)}`]
  if (type.isUnion())
    return type.types
      .filter((one) => isAlike(value, one))
      .map((one) => differences(value, one, at))
      .reduce((best, one) => (one.length < best.length ? one : best))
  if (Array.isArray(value)) return inList(value, type as ts.TypeReference, at)
  return value && typeof value === 'object' ? inRecord(value, type, at) : []
}

const [shown, missed] = [new Set<string>(), new Set<string>()]
/** A record type, by its fields. */
const nameOf = (type: ts.Type) =>
  is(type, ts.TypeFlags.Object)
    ? checker
        .getPropertiesOfType(type)
        .map(({ name }) => name)
        .join(', ')
    : checker.typeToString(type)
/** Record types whose lists were always empty, so their fields are unchecked. */
export const unseenRecords = () => [...missed].filter((record) => !shown.has(record))

function inList(list: unknown[], type: ts.TypeReference, at: string) {
  const parts = checker.getTypeArguments(type)
  for (const part of parts) (list.length ? shown : missed).add(nameOf(part))
  return list.flatMap((one, i) => differences(one, parts[i] ?? parts.at(-1)!, `${at}[]`))
}

function inRecord(record: object, type: ts.Type, at: string) {
  const fields = checker.getPropertiesOfType(type)
  const unknown = Object.keys(record).filter((name) => !fields.some((field) => field.name === name))
  // A record whose fields have no fixed names promises something of each.
  const any = checker.getIndexTypeOfType(type, ts.IndexKind.String)
  const others = any
    ? unknown.flatMap((name) => differences(record[name as never], any, `${at}.${name}`))
    : []
  const named = fields.flatMap((field) => {
    const place = `${at}.${field.name}`
    const promised = checker.getTypeOfSymbol(field)
    if (field.name in record) return differences(record[field.name as never], promised, place)
    // An envelope may come without data, but not from a call that says what its data is.
    const mayLack = place === 'reply.data' ? is(promised, anything) : field.flags & ts.SymbolFlags.Optional
    return mayLack ? [] : [`${place} is missing; nobody knows ${unknown.join(', ') || 'any other'}`]
  })
  return [...named, ...others]
}
