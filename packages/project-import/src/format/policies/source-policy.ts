import type { Fields, ShapeDescriptor } from '../shape.ts'

/** What the import accepts of a field, or of an owner, that the older editor's engine knew. */
export type SourcePolicy = {
  /** What the fields are. An entry without this note is not registered. */
  source?: string
  /** The shape of a value whose field delegates to this policy. */
  payload?: ShapeDescriptor
  /** Members that an owner accepts besides its own. */
  fields?: Fields
  /** Custom-data keys that an owner accepts besides its own. */
  customData?: Fields
}

/** A key may come more than once; the registry merges its entries. */
export type PolicyTable = [key: string, policy: SourcePolicy][]

export type PolicyRegistry = ReadonlyMap<string, SourcePolicy>

export function payloads(source: string, shapes: Fields, prefix = ''): PolicyTable {
  return Object.entries(shapes).map(([name, payload]) => [prefix + name, { source, payload }])
}

export function clipOwners(types: readonly string[], policy: SourcePolicy): PolicyTable {
  return types.map((type) => [`clip:${type}`, policy])
}

export function mergePolicyTables(tables: readonly PolicyTable[]): PolicyRegistry {
  const registry = new Map<string, SourcePolicy>()
  for (const [key, later] of tables.flat()) {
    const earlier = registry.get(key)
    registry.set(key, earlier ? merged(earlier, later) : later)
  }
  return registry
}

function merged(earlier: SourcePolicy, later: SourcePolicy): SourcePolicy {
  return {
    source: [earlier.source, later.source].filter(Boolean).join('; '),
    payload: later.payload ?? earlier.payload,
    fields: { ...earlier.fields, ...later.fields },
    customData: { ...earlier.customData, ...later.customData },
  }
}
