/**
 * Knows the records that came out of the reader. They are frozen through and through, so whoever
 * meets one again may trust it without looking inside. A frozen object from elsewhere proves
 * nothing and is never in here.
 */
type ValidatedRole = 'project' | 'layer' | 'item' | 'captions'

type Standing = {
  role: ValidatedRole
  /** Set once the record was seen to name only fonts that the renderer has. */
  namesHostedFonts: boolean
}

const standings = new WeakMap<object, Standing>()

export function isValidated(record: unknown, role?: ValidatedRole): boolean {
  const standing = standings.get(record as object)
  return standing !== undefined && (role === undefined || standing.role === role)
}

/** Only the reader calls this, with records it made itself and froze. */
export function markValidated(record: object, role: ValidatedRole): void {
  standings.set(record, { role, namesHostedFonts: false })
}

export function namesHostedFonts(record: object): boolean {
  return standings.get(record)?.namesHostedFonts === true
}

/** Has no effect on a record that could still change. */
export function noteHostedFonts(record: object): void {
  const standing = standings.get(record)
  if (standing) standing.namesHostedFonts = true
}

/** Lets a copy that differs only in its place on the timeline stand for the original. */
export function carryStanding(original: object, copy: object): void {
  const standing = standings.get(original)
  if (standing) standings.set(Object.freeze(copy), standing)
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
