type EnumValue = string | number | boolean | null

/** Maps, never objects: a stored member may be called `constructor` or `__proto__`. */
export type ShapeMembers = ReadonlyMap<string, ShapeDescriptor>

export type ShapeDescriptor =
  | { kind: 'primitive'; name: 'number' | 'string' | 'boolean' }
  | { kind: 'enum'; values: readonly EnumValue[] }
  | { kind: 'list'; element: ShapeDescriptor; length?: number }
  | { kind: 'object'; members: ShapeMembers }
  | { kind: 'dictionary'; value: ShapeDescriptor }
  | { kind: 'custom-data'; keys: ShapeMembers }
  | { kind: 'map'; key: 'number' | 'string'; value: ShapeDescriptor }
  | { kind: 'non-rendering'; field: string; inner: ShapeDescriptor }
  | { kind: 'union'; alternatives: readonly ShapeDescriptor[] }
  | { kind: 'delegation'; policy: string; neutral: readonly unknown[] }

/** A descriptor that also tells the compiler which values it accepts; `accepts` is never set. */
export type Shape<Value> = ShapeDescriptor & { accepts?: [Value] }

export type Fields = Record<string, Shape<unknown>>

export type Stored<Descriptor extends Shape<unknown>> = NonNullable<Descriptor['accepts']>[0]

export type StoredFields<Members extends Fields> = {
  [Name in keyof Members]?: Stored<Members[Name]>
}

export const number: Shape<number> = { kind: 'primitive', name: 'number' }
export const text: Shape<string> = { kind: 'primitive', name: 'string' }
export const boolean: Shape<boolean> = { kind: 'primitive', name: 'boolean' }

export const pair: Shape<[number, number]> = { kind: 'list', element: number, length: 2 }
export const quad: Shape<[number, number, number, number]> = {
  kind: 'list',
  element: number,
  length: 4,
}

export function oneOf<const Value extends EnumValue>(...values: Value[]): Shape<Value> {
  return { kind: 'enum', values }
}

export function list<Value>(element: Shape<Value>, length?: number): Shape<Value[]> {
  return { kind: 'list', element, length }
}

export function object<Members extends Fields>(members: Members): Shape<StoredFields<Members>> {
  return { kind: 'object', members: membersOf(members) }
}

export function membersOf(fields: Fields): ShapeMembers {
  return new Map(Object.entries(fields))
}

/** Several members of one shape, to be spread into an object's members. */
export function each<Value, const Name extends string>(
  shape: Shape<Value>,
  ...names: Name[]
): Record<Name, Shape<Value>> {
  return Object.fromEntries(names.map((name) => [name, shape])) as Record<Name, Shape<Value>>
}

export function numbers<const Name extends string>(...names: Name[]) {
  return object(each(number, ...names))
}

export function dictionary<Value>(value: Shape<Value>): Shape<Record<string, Value>> {
  return { kind: 'dictionary', value }
}

export function customData(keys: Fields): Shape<[string, unknown][]> {
  return { kind: 'custom-data', keys: membersOf(keys) }
}

export function textMap<Value>(value: Shape<Value>): Shape<[string, Value][]> {
  return { kind: 'map', key: 'string', value }
}

export function numberMap<Value>(value: Shape<Value>): Shape<[number, Value][]> {
  return { kind: 'map', key: 'number', value }
}

/** Members that are accepted, reported under their own names and never converted. */
export function nonRendering<Members extends Fields>(members: Members): Members {
  const marked = Object.entries(members).map(([field, inner]) => [
    field,
    { kind: 'non-rendering', field, inner },
  ])
  return Object.fromEntries(marked)
}

/** The order decides which alternative's message is reported when none fits. */
export function union<Alternatives extends Shape<unknown>[]>(
  ...alternatives: Alternatives
): Shape<Stored<Alternatives[number]>> {
  return { kind: 'union', alternatives }
}

export function orNull<Value>(shape: Shape<Value>): Shape<Value | null> {
  return { kind: 'union', alternatives: [shape, oneOf(null)] }
}

/** The shape is the policy's payload; without that policy only the neutral values pass. */
export function delegated<Value>(policy: string, ...neutral: NoInfer<Value>[]): Shape<Value> {
  return { kind: 'delegation', policy, neutral }
}
