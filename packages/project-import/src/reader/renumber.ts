/*
 * Builds the converted document by walking the stored one with two paths side by side: the stored
 * path, by which the reading noted its findings, and the new path in the copy. The two part once
 * an element before the current one has been dropped. Only list elements and pairs can be left
 * out; a record keeps all its members. The path map is filled on the way.
 */
import { type IssuePathMap, joinIssuePath } from '../issues/index.ts'
import { isRecord, listOf, type SavedRecord } from '../saved-values.ts'
import { hasType, isPair } from './check-shape.ts'
import type { PairList, Reading } from './reading.ts'

type Renumbering = {
  keyTypes: Map<string, PairList['keyType']>
  leftOut: Set<string>
  pathMap: IssuePathMap
}

/** A deep copy without what the reading left out; the map learns where everything came from. */
export function renumberStoredDocument(
  reading: Reading,
  document: SavedRecord,
  pathMap: IssuePathMap,
): SavedRecord {
  const keyTypes = new Map(reading.pairLists.map(({ path, keyType }) => [path, keyType]))
  return copyRecord({ keyTypes, leftOut: new Set(reading.leftOut), pathMap }, document, '', '')
}

function copy(renumbering: Renumbering, value: unknown, stored: string, path: string): unknown {
  // Looked up before the array test, since pair lists are arrays too. A value here that is no list
  // becomes an empty one.
  const keyType = renumbering.keyTypes.get(stored)
  if (keyType) return copyPairs(renumbering, listOf(value), keyType, stored, path)
  if (Array.isArray(value)) return copyList(renumbering, value, stored, path)
  return isRecord(value) ? copyRecord(renumbering, value, stored, path) : value
}

function copyRecord(
  renumbering: Renumbering,
  record: SavedRecord,
  stored: string,
  path: string,
): SavedRecord {
  // Spreading keeps a stored `__proto__` an own member, so assigning to it below is harmless.
  const copied = { ...record }
  for (const name of Object.keys(copied)) {
    const storedMember = joinIssuePath(stored, name)
    // While nothing has shifted, both paths are equal and the joined string can be reused.
    const member = path === stored ? storedMember : joinIssuePath(path, name)
    copied[name] = copy(renumbering, copied[name], storedMember, member)
  }
  return copied
}

function copyList(
  renumbering: Renumbering,
  list: readonly unknown[],
  stored: string,
  path: string,
): unknown[] {
  const kept: unknown[] = []
  for (const [index, element] of list.entries()) {
    const storedElement = `${stored}[${index}]`
    if (renumbering.leftOut.has(storedElement)) continue
    const newElement = `${path}[${kept.length}]`
    // An unmoved element needs no entry. If elements 1 and 2 of four are dropped, element 3
    // becomes 1 and is recorded.
    if (kept.length !== index) renumbering.pathMap.set(newElement, storedElement)
    kept.push(copy(renumbering, element, storedElement, newElement))
  }
  return kept
}

function copyPairs(
  renumbering: Renumbering,
  entries: readonly unknown[],
  keyType: PairList['keyType'],
  stored: string,
  path: string,
): unknown[] {
  const { leftOut, pathMap } = renumbering
  const kept = new Map<unknown, unknown>()
  for (const [index, entry] of entries.entries()) {
    const storedEntry = `${stored}[${index}]`
    if (!isPair(entry) || leftOut.has(storedEntry)) continue
    const [key, value] = entry
    // Runs after the left-out test, so a refused entry does not use up its key and a later sound
    // one can take its place.
    if (!hasType(key, keyType) || kept.has(key)) continue
    const newEntry = `${path}[${kept.size}]`
    if (kept.size !== index) pathMap.set(newEntry, storedEntry)
    // Set even for unmoved entries, because a path by key, such as `customData.locked`, never
    // looks like the stored path `customData[3][1]`.
    pathMap.set(joinIssuePath(path, String(key)), `${storedEntry}[1]`)
    kept.set(key, copy(renumbering, value, `${storedEntry}[1]`, `${newEntry}[1]`))
  }
  return [...kept]
}
