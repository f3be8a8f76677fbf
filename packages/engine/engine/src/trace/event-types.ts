export type TracePhase = 'instant' | 'begin' | 'end' | 'counter'
export type BreachKind = 'performance' | 'correctness'

/** Who is to blame for a breach: told by the data's own fields, or always the same. */
export type BreachAttribution = 'args' | { cause: string; sourceKind: string }

/** Members that are neither number, text nor boolean are not recorded. */
export type TraceData = Record<string, unknown>

export type TraceDeclaration = {
  phase?: TracePhase
  /** Required for `begin` and `end`. */
  slice?: string
  breach?: BreachKind
  attribution?: BreachAttribution
}

export type FieldType = 'number' | 'string' | 'boolean'

export type Layout = {
  event: EventType
  names: string[]
  types: FieldType[]
  /** The chunk in which `id` holds. */
  chunk: number
  id: number
}

export type EventType = {
  lane: string
  name: string
  phase: TracePhase
  slice?: string
  breach?: BreachKind
  attribution?: BreachAttribution
  layouts: Layout[]
  lastLayout?: Layout
}

export const eventTypeOf = (
  lane: string,
  name: string,
  declaration: TraceDeclaration,
): EventType => ({
  lane,
  name,
  phase: declaration.phase ?? 'instant',
  slice: declaration.slice,
  breach: declaration.breach,
  attribution: declaration.attribution,
  layouts: [],
})

export const codeOf = ({ lane, name }: EventType): string => `${lane}.${name}`
