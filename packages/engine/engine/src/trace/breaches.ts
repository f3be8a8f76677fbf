/*
 * Turns a reported breach into listener calls, a console warning and, if configured, a thrown
 * error. reportBreach drives the rest: it asks the provider for context, settles the blame, calls
 * the listeners, warns, and throws last, so that a failing test has still had the other two. The
 * mode, failing kinds, provider, listeners and warning times are module state shared by all
 * callers.
 */
import type { BreachAttribution, BreachKind, TraceData } from './event-types.ts'

export type TraceMode = 'dev' | 'prod' | 'test' | 'record'

export type TraceBreach = {
  code: string
  kind: BreachKind
  data: TraceData
  cause: string | null
  sourceKind: string | null
  context?: TraceData
}

class TraceBreachError extends Error {
  override readonly name = 'TraceBreachError'
  readonly code: string
  readonly kind: BreachKind
  readonly data: TraceData
  readonly context?: TraceData

  constructor({ code, kind, data, context }: TraceBreach) {
    super(`[trace] BREACH ${code}${typeof data.cause === 'string' ? `: ${data.cause}` : ''}`)
    this.code = code
    this.kind = kind
    this.data = data
    if (context) this.context = context
  }
}

const WARNING_INTERVAL_MS = 1000

let mode: TraceMode = 'dev'
let failingKinds: ReadonlySet<BreachKind> = new Set()
let contextProvider: (() => TraceData | undefined) | undefined
const listeners = new Set<(breach: TraceBreach) => void>()
const lastWarnings = new Map<string, number>()

/** In `test` mode a breach of one of the failing kinds is thrown. */
export const configureTrace = (settings: { mode: TraceMode; fails?: BreachKind[] }): void => {
  mode = settings.mode
  // Outside test mode the set stays empty, so fails has no effect there; test mode without fails
  // makes no kind throw.
  failingKinds = new Set(settings.mode === 'test' ? settings.fails : [])
}

export const getTraceMode = (): TraceMode => mode

export const onTraceBreach = (listener: (breach: TraceBreach) => void): (() => void) => {
  listeners.add(listener)
  return () => {
    listeners.delete(listener)
  }
}

export const setTraceContext = (provider: (() => TraceData | undefined) | undefined): void => {
  contextProvider = provider
}

const textOrNull = (value: unknown): string | null => (typeof value === 'string' ? value : null)

const blameOf = (
  attribution: BreachAttribution | undefined,
  data: TraceData,
): Pick<TraceBreach, 'cause' | 'sourceKind'> => {
  if (attribution === undefined) return { cause: null, sourceKind: null }
  if (attribution !== 'args') return attribution
  // The blame is read from the breach's own data; a field that is absent or not text gives null.
  return { cause: textOrNull(data.holdCause), sourceKind: textOrNull(data.sourceKind) }
}

const warn = ({ code, data, context }: TraceBreach): void => {
  const now = performance.now()
  const last = lastWarnings.get(code)
  // Only a printed warning renews the time, so a steady stream still shows: in production,
  // breaches of one code at 0, 600 and 1100 ms print the first and the third.
  if (mode === 'prod' && last !== undefined && now - last < WARNING_INTERVAL_MS) return
  lastWarnings.set(code, now)
  const end = context ? ` context ${JSON.stringify(context)}` : ''
  console.warn(`[trace] BREACH ${code} ${JSON.stringify(data)}${end}`)
}

export const reportBreach = (
  code: string,
  kind: BreachKind,
  data: TraceData,
  attribution?: BreachAttribution,
): void => {
  // This check comes before anything is reported and holds in every mode.
  if (kind === 'correctness' && attribution === undefined) {
    throw new Error(`Correctness breach ${code} declares no attribution`)
  }
  const context = contextProvider?.()
  const breach = { code, kind, data, ...blameOf(attribution, data), ...(context && { context }) }
  for (const listener of listeners) {
    try {
      // Each listener gets its own shallow copy, so changing a top-level field does not reach the
      // next one.
      listener({ ...breach, data: { ...data } })
    } catch (error) {
      console.error('[trace] breach listener failed', error)
    }
  }
  warn(breach)
  if (failingKinds.has(kind)) throw new TraceBreachError(breach)
}
