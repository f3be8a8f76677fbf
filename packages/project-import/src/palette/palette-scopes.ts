/*
 * Works out which saved palette governs which clips. Groups claim their members first, then
 * transition overlays and motion backdrops claim a clip only if it is still free, and the project
 * takes what remains on visible rows. The shared set of owned ids carries this precedence, so the
 * steps must keep their order.
 */
import {
  customDataValue,
  listOf,
  recordOrEmpty,
  recordsOf,
  type SavedRecord,
} from '../saved-values.ts'

export const PROJECT_OWNER_ID = '__project__'

/** One saved palette in force over a set of saved clips. */
export type PaletteScope = {
  kind: 'project' | 'group' | 'transition' | 'backdrop'
  ownerId: string
  clipIds: string[]
  palette?: unknown
  /** The palette that the animation of a transition or backdrop was drawn with. */
  authoringPalette?: unknown
}

/** The project's scope first, then those of groups, transition overlays and motion backdrops. */
export function paletteScopes(document: SavedRecord): PaletteScope[] {
  const rows = recordsOf(recordOrEmpty(document.timeline).layers)
  // Hidden rows are included here, so their groups and backdrop clips still form scopes. Only the
  // project's own share leaves them out.
  const clips = rows.flatMap((row) => recordsOf(row.clips))
  const clipsById = new Map(clips.map((clip) => [clip.id, clip]))
  const scopes = clips.filter(isGroup).flatMap((group) => groupScopeOf(group, clipsById) ?? [])

  const owned = new Set(scopes.flatMap(({ clipIds }) => clipIds))
  for (const scope of [...transitionScopesOf(document), ...backdropScopesOf(document, clipsById)]) {
    // Scopes of transitions and backdrops hold exactly one clip id, so looking at the first is
    // enough.
    const clipId = scope.clipIds[0]!
    if (!owned.has(clipId)) scopes.push(scope)
    owned.add(clipId)
  }

  // Must come after the loops above, since it is the remainder: an id claimed later would end up
  // in two scopes.
  const clipIds = rows
    .filter((row) => customDataValue(row, 'hiddenInTimeline') !== true)
    .flatMap((row) => recordsOf(row.clips).map(({ id }) => String(id)))
    .filter((id) => !owned.has(id))
  const palette = customDataValue(document, 'palette')
  return [{ kind: 'project', ownerId: PROJECT_OWNER_ID, clipIds, palette }, ...scopes]
}

function isGroup(clip: SavedRecord): boolean {
  return clip.type === 'CustomGroupClip' && Array.isArray(clip.groupClips)
}

function groupPaletteOf(group: SavedRecord): unknown {
  return group.currentPalette ?? group.palette
}

function groupScopeOf(
  group: SavedRecord,
  clipsById: ReadonlyMap<unknown, SavedRecord>,
): PaletteScope | undefined {
  const palette = groupPaletteOf(group)
  // A group without a palette makes no scope. Its members fall to a group around it that has one,
  // or else to the project.
  if (!palette) return undefined
  const clipIds: string[] = []
  // A set is walked in the order of its growth, and each id once.
  const memberIds = new Set(listOf(group.groupClips))
  for (const id of memberIds) {
    // A nested group may list the group that contains it, and a group never becomes its own
    // member.
    if (id === group.id) continue
    const member = clipsById.get(id)
    // An id with no saved clip is kept like a plain clip. A nested group is never added itself:
    // without a palette its members join the walk, and with one they are left to its own scope.
    if (!member || !isGroup(member)) clipIds.push(String(id))
    else if (!groupPaletteOf(member))
      listOf(member.groupClips).forEach((inner) => memberIds.add(inner))
  }
  return { kind: 'group', ownerId: String(group.id), clipIds, palette }
}

function* transitionScopesOf(document: SavedRecord): Generator<PaletteScope> {
  const instances = recordOrEmpty(customDataValue(document, 'transitionInstances'))
  for (const [ownerId, instance] of Object.entries(instances)) {
    const { overlayClipId, palette, authoringPalette } = recordOrEmpty(instance)
    if (typeof overlayClipId !== 'string') continue
    // A transition that saved no separate drawing palette is taken to be drawn in its current one.
    const palettes = { palette, authoringPalette: authoringPalette ?? palette }
    yield { kind: 'transition', ownerId, clipIds: [overlayClipId], ...palettes }
  }
}

function* backdropScopesOf(
  document: SavedRecord,
  clipsById: ReadonlyMap<unknown, SavedRecord>,
): Generator<PaletteScope> {
  for (const [id, clip] of clipsById) {
    const ownerId = customDataValue(clip, 'motionBackgroundOwnerId')
    if (typeof ownerId !== 'string') continue
    const background =
      ownerId === PROJECT_OWNER_ID
        ? customDataValue(document, 'sceneBackgroundProject')
        : customDataValue(clipsById.get(ownerId) ?? {}, 'sceneBackground')
    // The palette in the owner's background comes before the copy on the clip, which serves only
    // when the owner has none.
    const palette =
      recordOrEmpty(background).palette ?? customDataValue(clip, 'motionBackgroundPalette')
    const authoringPalette = customDataValue(clip, 'motionBackgroundSourcePalette') ?? palette
    yield { kind: 'backdrop', ownerId, clipIds: [String(id)], palette, authoringPalette }
  }
}
