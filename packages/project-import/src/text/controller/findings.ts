/*
 * Turns problems met during the conversion into import issues. The converter throws, and
 * `reportOmission` chooses code and wording by the class of the error: `UnrepresentableMotion`
 * marks motion that is valid but cannot be stated, and other errors count as invalid data. Unknown
 * fields are reported without throwing, so the conversion goes on after them.
 */
import { errorMessageOf, joinIssuePath, type ReportIssue } from '../../issues/index.ts'
import type { SavedRecord } from '../../saved-values.ts'
import { fieldsOutside } from '../stored-fields.ts'

/** A sound stored motion that poses cannot state exactly. */
export class UnrepresentableMotion extends Error {
  /**
   * Goes into the issue details, where it tells apart the cases that share one code.
   */
  readonly reason: string

  constructor(reason: string, message: string) {
    super(message)
    this.reason = reason
  }
}

export function reportUnknownFields(
  record: SavedRecord,
  known: ReadonlySet<string>,
  path: string,
  noun: string,
  report: ReportIssue,
): void {
  for (const field of fieldsOutside(known, record)) {
    report({
      code: 'unknown-generic-animation-field',
      path: joinIssuePath(path, field),
      message: `Unrecognized ${noun} field ${field}`,
      details: { field },
    })
  }
}

/** Says why a phase or, with a track, one track of it was left out. */
export function reportOmission(
  error: unknown,
  path: string,
  phase: string,
  track: { property: unknown } | undefined,
  report: ReportIssue,
): void {
  if (error instanceof UnrepresentableMotion) {
    // Spreading an undefined `track` adds nothing, so `property` appears only when a single track
    // was left out.
    report({
      code: 'generic-animation-unrepresentable',
      path,
      message: `${error.message}; ${track ? 'track' : 'animation'} omitted`,
      details: { reason: error.reason, ...track },
    })
    return
  }
  report({
    code: 'invalid-generic-animation',
    path,
    message: `${errorMessageOf(error)}; ${track ? 'track' : `${phase} animation`} omitted`,
    details: { phase, ...track },
  })
}
