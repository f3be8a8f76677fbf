/*
 * Checks a stored tween field by field and yields an import issue for each fault instead of
 * throwing. The field lists feed both the checks and the `Tween` type, so a field added to one of
 * them is typed and checked together. Issues come lazily in a fixed order: unknown fields,
 * numbers, flags, then id, container and duration.
 */
import type { ImportIssue } from '../../issues/index.ts'
import type { SavedRecord } from '../../saved-values.ts'
import { fieldsOutside } from '../stored-fields.ts'

const REQUIRED_NUMBERS = ['duration', 'stagger'] as const
const OPTIONAL_NUMBERS = [
  'alpha',
  'scale',
  'scaleX',
  'scaleY',
  'x',
  'y',
  'rotation',
  'skewX',
  'skewY',
  'letterSpacing',
  'outDelay',
] as const
const REQUIRED_FLAGS = ['in', 'out'] as const
const OPTIONAL_FLAGS = ['reverse', 'randomize'] as const
const TWEEN_FIELDS = new Set([
  'id',
  'container',
  'ease',
  ...REQUIRED_NUMBERS,
  ...OPTIONAL_NUMBERS,
  ...REQUIRED_FLAGS,
  ...OPTIONAL_FLAGS,
])

export const TWEEN_UNITS = { chars: 'char', words: 'word', lines: 'line' } as const

/** A stored tween in which `tweenFaultsOf` found nothing. Times are in seconds. */
export type Tween = { id?: string; container: keyof typeof TWEEN_UNITS; ease?: unknown } & Record<
  (typeof REQUIRED_NUMBERS)[number],
  number
> &
  Partial<Record<(typeof OPTIONAL_NUMBERS)[number], number>> &
  Record<(typeof REQUIRED_FLAGS)[number], boolean> &
  Partial<Record<(typeof OPTIONAL_FLAGS)[number], boolean>>

export function* tweenFaultsOf(record: SavedRecord): Generator<ImportIssue> {
  for (const field of fieldsOutside(TWEEN_FIELDS, record)) {
    const message = `Unrecognized legacy animation field ${field}`
    yield { code: 'unknown-text-field', path: field, message, details: { field } }
  }
  const code = 'invalid-legacy-text-animation'
  // Null counts as given, so an optional field that holds null is a fault, while one that is
  // undefined is skipped.
  const isGiven = (field: string) => record[field] !== undefined
  for (const field of [...REQUIRED_NUMBERS, ...OPTIONAL_NUMBERS.filter(isGiven)]) {
    // Number.isFinite does not coerce, so the string '1' is a fault just like NaN.
    if (Number.isFinite(record[field])) continue
    yield { code, path: field, message: 'Expected a finite number', details: { field } }
  }
  for (const field of [...REQUIRED_FLAGS, ...OPTIONAL_FLAGS.filter(isGiven)]) {
    if (typeof record[field] === 'boolean') continue
    yield { code, path: field, message: 'Expected a boolean', details: { field } }
  }
  const { id, container, duration } = record
  if (id !== undefined && typeof id !== 'string') {
    yield { code, path: 'id', message: 'Expected a preset ID string' }
  }
  // An own-key check refuses inherited names such as 'toString', which `in` would accept.
  if (typeof container !== 'string' || !Object.hasOwn(TWEEN_UNITS, container)) {
    yield { code, path: 'container', message: 'Expected chars, words or lines' }
  }
  // A duration of another type was already reported above. Zero passes, and a negative stagger is
  // not a fault.
  if (typeof duration === 'number' && duration < 0) {
    yield { code, path: 'duration', message: 'Negative tween duration' }
  }
}
