import {
  acceptedMembersOf,
  type Owner,
  savedValuesEqual,
  type ShapeDescriptor,
  type ShapeMembers,
} from '../format/index.ts'
import { checkCustomDataKeys, checkKnownFields, joinIssuePath } from '../issues/index.ts'
import { isFiniteNumber, isRecord, listOf } from '../saved-values.ts'
import { appendAll, type PairList, type Reading, refuse, refusedSince } from './reading.ts'

type ShapeOf<Kind> = Extract<ShapeDescriptor, { kind: Kind }>

export function checkSavedShape(
  reading: Reading,
  value: unknown,
  shape: ShapeDescriptor,
  path: string,
): void {
  switch (shape.kind) {
    case 'primitive':
      if (!hasType(value, shape.name)) refuse(reading, path, `Expected saved ${shape.name}`)
      return
    case 'enum':
      if (!shape.values.some((listed) => listed === value))
        refuse(reading, path, 'Invalid saved enum value')
      return
    case 'list':
      return checkList(reading, value, shape, path)
    case 'object':
      appendAll(reading.issues, checkKnownFields(value, shape.members, path))
      return checkMembers(reading, value, shape.members, path)
    case 'dictionary':
      return checkDictionary(reading, value, shape, path)
    case 'custom-data':
      return checkCustomData(reading, value, shape, path)
    case 'map':
      return checkMap(reading, value, shape, path)
    case 'non-rendering': {
      const paths = reading.nonRendering.get(shape.field) ?? new Set()
      reading.nonRendering.set(shape.field, paths.add(path))
      return checkSavedShape(reading, value, shape.inner, path)
    }
    case 'union':
      return checkUnion(reading, value, shape, path)
    case 'delegation':
      return checkDelegation(reading, value, shape, path)
  }
}

export function checkSavedOwner(
  reading: Reading,
  value: unknown,
  owner: Owner,
  path: string,
): void {
  const { policyKey, skipped = [] } = owner
  const policy = reading.registry.get(policyKey)
  if (policy && !policy.source)
    refuse(reading, path, `Owner policy ${policyKey} requires source evidence`)
  const members = reading.acceptedMembers.get(owner) ?? acceptedMembersOf(owner, reading.registry)
  reading.acceptedMembers.set(owner, members)
  const known = { has: (name: string) => members.has(name) || skipped.includes(name) }
  appendAll(reading.issues, checkKnownFields(value, known, path))
  checkMembers(reading, value, members, path)
}

export function hasType(value: unknown, name: ShapeOf<'primitive'>['name']): boolean {
  return name === 'number' ? isFiniteNumber(value) : typeof value === name
}

export function isPair(value: unknown): value is [unknown, unknown] {
  return Array.isArray(value) && value.length === 2
}

function checkMembers(reading: Reading, value: unknown, members: ShapeMembers, path: string): void {
  if (!isRecord(value)) return
  for (const name of Object.keys(value)) {
    const shape = members.get(name)
    const member = value[name]
    // Presets are built in memory, where an undefined member means what an absent one does in JSON.
    if (!shape || member === undefined) continue
    // Most members are sound scalars, which need no path.
    if (shape.kind === 'primitive' && hasType(member, shape.name)) continue
    checkSavedShape(reading, member, shape, joinIssuePath(path, name))
  }
}

function checkList(reading: Reading, value: unknown, shape: ShapeOf<'list'>, path: string): void {
  if (!Array.isArray(value)) return refuse(reading, path, 'Expected saved array')
  if (shape.length !== undefined && value.length !== shape.length) {
    refuse(reading, path, `Expected ${shape.length} saved elements`)
  }
  for (const [index, element] of value.entries()) {
    checkSavedShape(reading, element, shape.element, `${path}[${index}]`)
  }
}

function checkDictionary(
  reading: Reading,
  value: unknown,
  shape: ShapeOf<'dictionary'>,
  path: string,
): void {
  if (!isRecord(value)) return refuse(reading, path, 'Expected saved dictionary')
  for (const [name, member] of Object.entries(value)) {
    checkSavedShape(reading, member, shape.value, joinIssuePath(path, name))
  }
}

function checkCustomData(
  reading: Reading,
  value: unknown,
  { keys }: ShapeOf<'custom-data'>,
  path: string,
): void {
  reading.pairLists.push({ path, keyType: 'string' })
  appendAll(reading.issues, checkCustomDataKeys(value, keys, path))
  for (const [index, entry] of listOf(value).entries()) {
    if (!isPair(entry) || typeof entry[0] !== 'string') continue
    const shape = keys.get(entry[0])
    if (shape) checkPairValue(reading, entry[1], shape, `${path}[${index}]`)
  }
}

function checkMap(reading: Reading, value: unknown, shape: ShapeOf<'map'>, path: string): void {
  reading.pairLists.push({ path, keyType: shape.key })
  if (!Array.isArray(value)) return refuse(reading, path, 'Expected serialized Map entries')
  const keys = new Set<unknown>()
  for (const [index, entry] of value.entries()) {
    const entryPath = `${path}[${index}]`
    if (!isPair(entry)) {
      refuse(reading, entryPath, 'Expected a serialized Map tuple')
      continue
    }
    checkSavedShape(reading, entry[0], { kind: 'primitive', name: shape.key }, `${entryPath}[0]`)
    if (keys.has(entry[0])) refuse(reading, entryPath, 'Duplicate serialized Map key')
    keys.add(entry[0])
    checkPairValue(reading, entry[1], shape.value, entryPath)
  }
}

function checkPairValue(
  reading: Reading,
  value: unknown,
  shape: ShapeDescriptor,
  entryPath: string,
): void {
  const before = reading.issues.length
  checkSavedShape(reading, value, shape, `${entryPath}[1]`)
  if (refusedSince(reading, before)) reading.leftOut.push(entryPath)
}

type FailedAlternative = { issues: Reading['issues']; pairLists: PairList[]; leftOut: string[] }

function checkUnion(
  reading: Reading,
  value: unknown,
  { alternatives }: ShapeOf<'union'>,
  path: string,
): void {
  const { issues, pairLists, leftOut } = reading
  const before = { issues: issues.length, pairLists: pairLists.length, leftOut: leftOut.length }
  let best: FailedAlternative | undefined
  for (const alternative of alternatives) {
    checkSavedShape(reading, value, alternative, path)
    if (issues.length === before.issues) return
    const failed = {
      issues: issues.splice(before.issues),
      pairLists: pairLists.splice(before.pairLists),
      leftOut: leftOut.splice(before.leftOut),
    }
    if (!best || failed.issues.length < best.issues.length) best = failed
  }
  if (!best) return refuse(reading, path, 'Empty source policy union')
  appendAll(issues, best.issues)
  appendAll(pairLists, best.pairLists)
  appendAll(leftOut, best.leftOut)
}

function checkDelegation(
  reading: Reading,
  value: unknown,
  { policy, neutral }: ShapeOf<'delegation'>,
  path: string,
): void {
  const entry = reading.registry.get(policy)
  if (entry?.source && entry.payload) return checkSavedShape(reading, value, entry.payload, path)
  if (neutral.some((candidate) => savedValuesEqual(candidate, value))) return
  reading.issues.push({
    code: 'unregistered-source-payload',
    path,
    message: `Source payload requires registered owner policy: ${policy}`,
    details: { policy },
  })
}
