/**
 * Knows the records that came out of the reader. They are frozen through and through, so whoever
 * meets one again may trust it without looking inside. A frozen object from elsewhere proves
 * nothing and is never marked.
 */
export type ValidatedRole =
  | 'project'
  | 'layer'
  | 'item'
  | 'captions'
  | 'transcripts'
  | 'words'
  | 'cutMaterial'

type Standing = {
  role: ValidatedRole
  /** Set once the record was seen to name only fonts that the renderer has. */
  namesHostedFonts: boolean
  /** The last copy that was made of the record for another place. */
  latestCopy?: object
}

/** A class built on this adds its private fields to the object it is given, and makes none. */
const GivenRecord = function (record: object) {
  return record
} as unknown as new (record: object) => object

/**
 * A weak map from records to their standing, written as a private field of the records. A ripple
 * marks thousands of items in every undo step: with a real map it takes twice as long, and collecting
 * the map stops the page for a tenth of a second.
 */
class Mark extends GivenRecord {
  readonly #standing: Standing

  constructor(record: object, standing: Standing) {
    super(record)
    this.#standing = standing
  }

  static standingOf(record: unknown): Standing | undefined {
    const isRecord = typeof record === 'object' && record !== null
    return isRecord && #standing in record ? record.#standing : undefined
  }
}

export function isValidated(record: unknown, role?: ValidatedRole): boolean {
  const standing = Mark.standingOf(record)
  return standing !== undefined && (role === undefined || standing.role === role)
}

/** Only the reader calls this, with records it made itself and freezes at once. */
export function markValidated(record: object, role: ValidatedRole): void {
  void new Mark(record, { role, namesHostedFonts: false })
}

export function namesHostedFonts(record: object): boolean {
  return Mark.standingOf(record)?.namesHostedFonts === true
}

/** Has no effect on a record that could still change. */
export function noteHostedFonts(record: object): void {
  const standing = Mark.standingOf(record)
  if (standing) standing.namesHostedFonts = true
}

/**
 * A copy that differs only in its place on the timeline and so stands for the original. Asked for
 * the same place again, as in every document of a history, it gives the same copy.
 */
export function copyInPlace<Value extends { startTicks: number }>(
  record: Value,
  startTicks: number,
): Value {
  const standing = Mark.standingOf(record)
  if (!standing) return { ...record, startTicks }
  const latest = standing.latestCopy as Value | undefined
  if (latest?.startTicks === startTicks) return latest
  const copy = { ...record, startTicks }
  void new Mark(copy, standing)
  standing.latestCopy = Object.freeze(copy)
  return copy
}

/** Remembers what is derived from a validated record; others may change and are read each time. */
export function remembered<Source extends object, Fact>(
  derive: (source: Source) => Fact,
): (source: Source) => Fact {
  const facts = new WeakMap<Source, { fact: Fact }>()
  return (source) => {
    if (!isValidated(source)) return derive(source)
    const known = facts.get(source) ?? { fact: derive(source) }
    facts.set(source, known)
    return known.fact
  }
}
