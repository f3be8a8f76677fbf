/*
 * Turns a stored file of text clips into one timeline item and inserts it at the playhead. The
 * file is checked for its shape, given new ids and wrapped as a small stored project, which the
 * project importer then reads; the resulting item is moved to the middle of the display. Media
 * come back beside the item, because their asset ids must be exchanged for those the host gives on
 * import before the item is placed.
 */
import {
  type Composition,
  findClipOnLayers,
  type GroupItem,
  groupLocalBounds,
  type MediaReference,
  placeItem,
  type TimelineItem,
} from '@kavrix/editor-document'
import { readMediaSize } from '@kavrix/engine/session'
import { loadSavedProject } from '@kavrix/project-import'
import { z } from 'zod/mini'

import { newRowAboveTop, playheadTicks } from '../../../commands/index.ts'
import type { EditorHost } from '../../../host/index.ts'
import { fetchMediaJson } from '../../../media-files.ts'
import { storedProjectOf } from '../../../stored-project.ts'

/**
 * Times are in seconds, and a missing one counts as 0 when the group's span is worked out.
 */
const seconds = z.optional(z.number())

const clipSchema = z.looseObject({
  startTime: seconds,
  duration: seconds,
  leftTrim: seconds,
  rightTrim: seconds,
  customData: z.optional(z.unknown()),
})

/**
 * Rows and clips keep fields not named here, so the importer still sees them; unnamed fields at
 * the top level are dropped.
 */
const fileSchema = z.object({
  layers: z.array(z.looseObject({ clips: z.array(clipSchema) })),
  palette: z.optional(z.unknown()),
  groupClipsLibraryMedias: z.nullish(z.array(z.unknown())),
})

type StoredClip = z.infer<typeof clipSchema> & { id: string }
type Point = { x: number; y: number }

export async function insertAnimatedText(host: EditorHost, fileUrl: string): Promise<void> {
  const { item, media } = await importAnimatedText(host.project, await fetchMediaJson(fileUrl))
  // The media are imported side by side. The map leads from the id used in the imported item to
  // the id the host returned.
  const assetIds = new Map(
    await Promise.all(media.map(async (each) => [each.id, await host.media.import(each)] as const)),
  )
  const placed = { ...withAssetIds(item, assetIds), startTicks: playheadTicks(host) }
  host.apply((project) => placeItem(project, newRowAboveTop(project), placed))
  host.select({ kind: 'items', ids: [placed.id] })
}

/** The file's clips as one item in the middle of the display. */
export async function importAnimatedText(
  project: Composition,
  file: unknown,
): Promise<{ item: TimelineItem; media: readonly MediaReference[] }> {
  const { stored, itemId } = wrapperOf(project, file)
  const loaders = { json: fetchMediaJson, mediaInfo: readMediaSize }
  const { document, issues } = await loadSavedProject(stored, loaders)
  const errors = issues.filter(({ severity }) => severity === 'error')
  const item = document && findClipOnLayers(document.project, itemId)?.item
  if (errors.length > 0 || !item) throw notImported(errors)
  // The kinds left after this have a transform, which the centring below relies on.
  if (item.kind === 'audio' || item.kind === 'effect') {
    throw new Error(`An animated text of a ${item.kind} item`)
  }
  const middle = { x: project.display.width / 2, y: project.display.height / 2 }
  // A group's own position is not the middle of what it shows, so it is centred by the bounds of
  // its contents; other items take the middle as their position.
  const centred =
    item.kind === 'group'
      ? centreGroupAt(item, middle)
      : { ...item, transform: { ...item.transform, ...middle } }
  return { item: { ...centred, startTicks: 0 }, media: document.media }
}

/**
 * Scale and rotation act about the group's origin, so the middle of its contents is scaled, then
 * turned, and the result is taken off the wanted point. With bounds from x 10, 100 wide, and a
 * scale of 2, the middle lies (10 + 50) * 2 = 120 across before turning.
 */
export function centreGroupAt(group: GroupItem, point: Point): GroupItem {
  const { x, y, width, height } = groupLocalBounds(group)
  const { scale = 1, rotation = 0 } = group.transform
  const [across, down] = [(x + width / 2) * scale, (y + height / 2) * scale]
  const [cos, sin] = [Math.cos(rotation), Math.sin(rotation)]
  const transform = {
    ...group.transform,
    x: point.x - (across * cos - down * sin),
    y: point.y - (across * sin + down * cos),
  }
  return { ...group, transform }
}

function notImported(issues: readonly { message: string }[]): Error {
  const reasons = issues.map(({ message }) => message).join('; ')
  return new Error(`Animated text did not import: ${reasons}`)
}

/** New ids throughout, so that the same file can be inserted again. */
function wrapperOf(project: Composition, file: unknown) {
  const parsed = fileSchema.safeParse(file)
  if (!parsed.success) throw notImported([{ message: 'The file holds no rows of clips' }])
  const { layers, palette, groupClipsLibraryMedias } = parsed.data
  // A lone clip is used as it is; otherwise a group clip is added and becomes the item looked up
  // after the import.
  const isSingle = layers.flatMap(({ clips }) => clips).length === 1
  const groupId = isSingle ? undefined : crypto.randomUUID()
  // The new id and the rewritten customData follow the spread, so they replace the file's own. Two
  // clips with the same id in the file become distinct here.
  const rows = layers.map((row) => ({
    ...row,
    id: crypto.randomUUID(),
    clips: row.clips.map((clip) => ({
      ...clip,
      id: crypto.randomUUID(),
      customData: regrouped(clip.customData, groupId),
    })),
  }))
  const clips = rows.flatMap((row) => row.clips)
  // Built from the renamed clips, because the group refers to its members by id.
  const groupRows = groupId
    ? [{ id: crypto.randomUUID(), clips: [groupClipOf(groupId, clips, palette)] }]
    : []
  const library = { media: groupClipsLibraryMedias ?? [] }
  const stored = { ...storedProjectOf(project, [...rows, ...groupRows]), library }
  return { stored, itemId: groupId ?? clips[0]!.id }
}

/**
 * Rewrites group entries that are already there and adds none: ['groupId', 'old'] gets the new id,
 * or is dropped when the clip stands alone. Other entries pass unchanged, and anything but a list
 * becomes an empty one.
 */
function regrouped(customData: unknown, groupId: string | undefined): unknown[] {
  if (!Array.isArray(customData)) return []
  return customData.flatMap((entry: unknown) => {
    if (!Array.isArray(entry) || entry[0] !== 'groupId') return [entry]
    return groupId ? [['groupId', groupId]] : []
  })
}

/**
 * The group spans from the earliest trimmed start to the latest trimmed end. Untrimmed clips of 2
 * seconds starting at 1 and 1.5 end at 3 and 3.5, which gives a start of 1 and a duration of 2.5.
 */
function groupClipOf(id: string, clips: readonly StoredClip[], palette: unknown) {
  const starts = clips.map(({ startTime = 0, leftTrim = 0 }) => startTime + leftTrim)
  const ends = clips.map(
    ({ startTime = 0, duration = 0, rightTrim = 0 }) => startTime + duration - rightTrim,
  )
  const startTime = Math.min(...starts)
  return {
    id,
    type: 'CustomGroupClip',
    groupClips: clips.map((clip) => clip.id),
    startTime,
    duration: Math.max(...ends) - startTime,
    leftTrim: 0,
    rightTrim: 0,
    style: { position: [0, 0], scale: [1, 1], rotation: 0, alpha: 1 },
    currentPalette: palette ?? undefined,
  }
}

/**
 * The reviver meets every key at any depth, so the children of a group are covered too. An id that
 * is not in the map stays as it is. The item must survive a trip through JSON, which drops
 * undefined fields.
 */
function withAssetIds(item: TimelineItem, ids: ReadonlyMap<string, string>): TimelineItem {
  return JSON.parse(JSON.stringify(item), (key, value: unknown) =>
    key === 'assetId' && typeof value === 'string' ? (ids.get(value) ?? value) : value,
  )
}
