/*
 * Checks the names in saved objects and custom-data lists against those the reader knows, and
 * returns issues instead of throwing. Malformed values become `invalid-stored-document` issues,
 * while names that are not known become `unknown-source-field` issues.
 */
import { isCustomDataEntry, isRecord } from '../saved-values.ts'
import type { ImportIssue } from './import-issue.ts'
import { joinIssuePath } from './issue-paths.ts'

/** A list of names, or a set or map that holds them. */
type KnownNames = readonly string[] | { has(name: string): boolean }

export function invalidStored(path: string, message: string): ImportIssue {
  return { code: 'invalid-stored-document', path, message }
}

/**
 * A value that is not a record gives one issue and ends the check, since it has no fields to walk.
 */
export function checkKnownFields(
  value: unknown,
  knownFields: KnownNames,
  path: string,
): ImportIssue[] {
  if (!isRecord(value)) return [invalidStored(path, 'Expected a saved object')]
  const issues: ImportIssue[] = []
  for (const field of Object.keys(value)) {
    if (isKnown(knownFields, field)) continue
    issues.push(unknownName(joinIssuePath(path, field), 'Unknown saved field', field))
  }
  return issues
}

/**
 * Absent entries are valid and give no issues, but null is reported because it is not an array.
 * One malformed entry does not stop the check of those after it.
 */
export function checkCustomDataKeys(
  entries: unknown,
  knownKeys: KnownNames,
  path: string,
): ImportIssue[] {
  if (entries === undefined) return []
  if (!Array.isArray(entries)) return [invalidStored(path, 'Expected saved custom-data entries')]
  const issues: ImportIssue[] = []
  const met = new Set<string>()
  for (const [index, entry] of entries.entries()) {
    const entryPath = `${path}[${index}]`
    if (!isCustomDataEntry(entry)) {
      issues.push(invalidStored(entryPath, 'Expected a [string, value] custom-data entry'))
      continue
    }
    const [key] = entry
    // A repeated key is still looked up below, so a second unknown `a` gives two issues: one at
    // `path[1]` for the repeat and one at `path[1][0]` for the name.
    if (met.has(key)) {
      issues.push(invalidStored(entryPath, `Duplicate custom-data key ${JSON.stringify(key)}`))
    }
    met.add(key)
    if (!isKnown(knownKeys, key)) {
      issues.push(unknownName(`${entryPath}[0]`, 'Unknown custom-data key', key))
    }
  }
  return issues
}

/**
 * `in` also searches the prototype, so it finds `has` on a Set or Map; arrays lack it and use
 * `includes`.
 */
function isKnown(names: KnownNames, name: string): boolean {
  return 'has' in names ? names.has(name) : names.includes(name)
}

/**
 * The quoted name is for the message; `details.field` carries it unquoted for code that needs the
 * exact name.
 */
function unknownName(path: string, lead: string, field: string): ImportIssue {
  const message = `${lead} ${JSON.stringify(field)}`
  return { code: 'unknown-source-field', path, message, details: { field } }
}
