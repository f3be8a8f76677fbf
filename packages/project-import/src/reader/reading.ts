import type { Owner, PolicyRegistry, ShapeMembers } from '../format/index.ts'
import { type ImportIssue, invalidStored } from '../issues/index.ts'

export type PairList = { path: string; keyType: 'string' | 'number' }

/**
 * What one read of one document has found. Everything is noted by its stored path, and in lists
 * that only grow, so that a union takes back a failed alternative by cutting their ends off.
 */
export type Reading = {
  registry: PolicyRegistry
  issues: ImportIssue[]
  /** The custom-data lists and serialized Maps. */
  pairLists: PairList[]
  /** The rows, clips, media, pairs and group members that the result goes without. */
  leftOut: string[]
  /** The paths of the non-rendering values, by field name. */
  nonRendering: Map<string, Set<string>>
  acceptedMembers: Map<Owner, ShapeMembers>
}

export function startReading(issues: ImportIssue[], registry: PolicyRegistry): Reading {
  return {
    registry,
    issues,
    pairLists: [],
    leftOut: [],
    nonRendering: new Map(),
    acceptedMembers: new Map(),
  }
}

export function refuse(reading: Reading, path: string, message: string): void {
  reading.issues.push(invalidStored(path, message))
}

/** Whether a value was refused since the issue list had this length, outside the spared paths. */
export function refusedSince({ issues }: Reading, length: number, spared: string[] = []): boolean {
  return (
    issues.length > length &&
    issues
      .slice(length)
      .some(
        ({ code, path = '' }) =>
          code === 'invalid-stored-document' && !spared.some((start) => path.startsWith(start)),
      )
  )
}

/** Spreading a list into a call fails from about a hundred thousand elements on. */
export function appendAll<Element>(target: Element[], elements: readonly Element[]): void {
  for (const element of elements) target.push(element)
}
