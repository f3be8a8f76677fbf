/*
 * Turns the failures of a schema into plain issues and joins them into the message of one error.
 */
import type { z } from '../schema.ts'

export type SchemaIssue = { code: string; path: (string | number)[]; message: string }

/** Every reason why a value is not a project, in a fixed order. */
export class SchemaError extends Error {
  override readonly name = 'SchemaError'
  readonly issues: readonly SchemaIssue[]

  constructor(issues: readonly SchemaIssue[]) {
    // The path `['layers', 0]` is shown as `layers.0`; an empty path, which means the value
    // itself, is shown as `project`.
    super(
      issues.map(({ path, message }) => `${path.join('.') || 'project'}: ${message}`).join('\n'),
    )
    this.issues = issues
  }
}

export function schemaIssuesOf({ issues }: z.ZodError): SchemaIssue[] {
  return issues.map(({ code, path, message }) => ({
    code,
    path: path.map((part) => (typeof part === 'symbol' ? String(part) : part)),
    message,
  }))
}
