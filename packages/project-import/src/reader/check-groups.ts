import { listOf } from '../saved-values.ts'
import type { CheckedRows, RecordedClip } from './check-rows.ts'
import { isPair } from './check-shape.ts'
import { type Reading, refuse } from './reading.ts'

/** One place at which a group lists a clip. */
type Membership = { group: RecordedClip; path: string }

type GroupCheck = CheckedRows & {
  reading: Reading
  /** By the id of the member. */
  memberships: Map<string, Membership[]>
  /** Groups that go with everything in them. */
  broken: Set<RecordedClip>
}

export function checkGroups(reading: Reading, rows: CheckedRows): void {
  const check: GroupCheck = { ...rows, reading, memberships: new Map(), broken: new Set() }
  const groups = rows.clips.filter(isGroup)
  for (const group of groups) recordMembers(check, group)
  keepInnermostMemberships(check)
  const walked = new Map<RecordedClip, 'entered' | 'finished'>()
  for (const group of groups) walkGroupNesting(check, group, walked)
  for (const clip of rows.clips) checkGroupMarkers(check, clip)
  for (const { path } of withMembers(check, check.broken)) reading.leftOut.push(path)
}

function isGroup(recorded: RecordedClip | undefined): boolean {
  return recorded?.clip.type === 'CustomGroupClip'
}

/** The id for a message; an object could not even be turned into text safely. */
function idTextOf({ clip: { id } }: RecordedClip): string {
  return typeof id === 'object' ? JSON.stringify(id) : String(id)
}

function clipNamed({ clipsById }: GroupCheck, id: unknown): RecordedClip | undefined {
  return typeof id === 'string' ? clipsById.get(id) : undefined
}

function breakGroup(check: GroupCheck, group: RecordedClip, path: string, message: string): void {
  refuse(check.reading, path, message)
  check.broken.add(group)
}

function recordMembers(check: GroupCheck, group: RecordedClip): void {
  const { groupClips } = group.clip
  if (!Array.isArray(groupClips)) {
    return breakGroup(
      check,
      group,
      `${group.path}.groupClips`,
      'Expected group member IDs; group omitted',
    )
  }
  const listed = new Set<unknown>()
  for (const [index, id] of groupClips.entries()) {
    const path = `${group.path}.groupClips[${index}]`
    if (typeof id !== 'string') {
      breakGroup(check, group, path, 'Invalid group member ID; group subtree omitted')
    } else if (listed.has(id)) {
      breakGroup(check, group, path, 'Duplicate group member ID; group subtree omitted')
    } else if (check.clipsById.has(id)) {
      const memberships = check.memberships.get(id) ?? []
      memberships.push({ group, path })
      check.memberships.set(id, memberships)
    }
    listed.add(id)
  }
}

/** The given clips and everything that they hold, however deep and even around a cycle. */
function withMembers(check: GroupCheck, clips: Iterable<RecordedClip>): Set<RecordedClip> {
  const reached = new Set(clips)
  for (const recorded of reached) {
    if (!isGroup(recorded)) continue
    for (const id of listOf(recorded.clip.groupClips)) {
      const member = clipNamed(check, id)
      if (member) reached.add(member)
    }
  }
  return reached
}

/** The older editor also lists the members of a nested group in the groups around it. */
function keepInnermostMemberships(check: GroupCheck): void {
  const contents = new Map<RecordedClip, Set<RecordedClip>>()
  const liesIn = (inner: RecordedClip, outer: RecordedClip) => {
    const content = contents.get(outer) ?? withMembers(check, [outer])
    contents.set(outer, content)
    return content.has(inner)
  }
  const reductions = new Map<RecordedClip, { path: string; count: number }>()
  for (const memberships of check.memberships.values()) {
    if (memberships.length < 2) continue
    const innermost = memberships.find(({ group }) =>
      memberships.every((other) => liesIn(group, other.group)),
    )
    for (const { group, path } of memberships) {
      if (!innermost) {
        breakGroup(
          check,
          group,
          path,
          'Clip belongs to multiple groups; affected group subtrees omitted',
        )
      } else if (group !== innermost.group) {
        check.reading.leftOut.push(path)
        const earlier = reductions.get(group)
        reductions.set(group, { path: earlier?.path ?? path, count: (earlier?.count ?? 0) + 1 })
      }
    }
  }
  for (const [group, { path, count }] of reductions) {
    const groupId = idTextOf(group)
    const members = count === 1 ? '1 member' : `${count} members`
    check.reading.issues.push({
      code: 'group-membership-reduced',
      path,
      message: `Group ${groupId} also lists ${members} of the groups nested in it; each stays in its innermost group, as main draws it`,
      details: { groupId, count },
    })
  }
}

function walkGroupNesting(
  check: GroupCheck,
  group: RecordedClip,
  walked: Map<RecordedClip, 'entered' | 'finished'>,
): void {
  if (walked.has(group)) return
  walked.set(group, 'entered')
  for (const [index, id] of listOf(group.clip.groupClips).entries()) {
    const member = clipNamed(check, id)
    if (!member || !isGroup(member)) continue
    if (walked.get(member) === 'entered') {
      const path = `${group.path}.groupClips[${index}]`
      breakGroup(check, member, path, 'Cyclic group membership; group subtree omitted')
    } else {
      walkGroupNesting(check, member, walked)
    }
  }
  walked.set(group, 'finished')
}

function checkGroupMarkers(check: GroupCheck, recorded: RecordedClip): void {
  const { reading } = check
  const { id, customData } = recorded.clip
  for (const [index, entry] of listOf(customData).entries()) {
    if (!isPair(entry) || entry[0] !== 'groupId' || typeof entry[1] !== 'string') continue
    const groupId = entry[1]
    const memberships = typeof id === 'string' ? check.memberships.get(id) : undefined
    if (memberships?.some(({ group }) => group.clip.id === groupId)) continue
    const entryPath = `${recorded.path}.customData[${index}]`
    reading.leftOut.push(entryPath)
    if (isGroup(clipNamed(check, groupId))) {
      refuse(reading, `${entryPath}[1]`, 'Group marker disagrees with explicit group membership')
      continue
    }
    reading.issues.push({
      code: 'dangling-group-marker',
      path: `${entryPath}[1]`,
      message: `Group marker names group ${groupId}, which no longer exists; the marker is dropped and the clip imports as a loose clip, as main draws it`,
      details: { clipId: idTextOf(recorded), groupId },
    })
  }
}
