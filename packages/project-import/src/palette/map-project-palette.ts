/*
 * Splits a saved project into small fragments, pairing each with the palette in force and a
 * function that finds the converted paints of its colours. Palette scopes are first resolved into
 * one colour map per clip id, then a generator yields the scene background and the entries of the
 * clips. The consumer walks a fragment, hands its slot matches to `targetsOf` and runs the writes
 * it gets back. An empty list means that no paint was found, while `LEFT_ALONE` counts as found
 * and changes nothing. The wrappers built here fix the paths by which targets are looked up.
 */
import {
  allLayers,
  type Backdrop,
  type Clip,
  type Composition,
  walkItems,
} from '@kavrix/editor-document'
import { paletteSlotOfColor } from '@kavrix/engine/lottie-document'

import { storedClipsOf } from '../format/index.ts'
import { customDataValue, recordOrEmpty, type SavedRecord } from '../saved-values.ts'
import {
  backdropPaintTargets,
  LEFT_ALONE,
  ownedPaletteTargets,
  type PaintTarget,
  type SlotMatch,
} from './paint-targets.ts'
import { paletteScopes, PROJECT_OWNER_ID } from './palette-scopes.ts'
import { boundPaletteSlots } from './palette-slots.ts'
import { captionTargets, textTargets } from './text-targets.ts'

/**
 * Must spell the path that the colour walk gives to the clip inside `fragmentOf`, because `keyOf`
 * cuts by its length alone and does not compare the text.
 */
const CLIP_PATH = '$.layers[0].clips[0].'
const TEMPLATE_BACKGROUND = 'smartTemplateBackground'
const UNCOLOURED_TYPES = new Set<unknown>(['CustomLottieClip', 'lottie', 'CustomGroupClip'])

type Colors = ReadonlyMap<number, string>

/** A small saved fragment, the palette in force for it, and where its colours went. */
export type PaletteMappingEntry = {
  source: unknown
  colors: Colors
  /** Names the fragment in issues. */
  owner: string
  targetsOf(match: SlotMatch): PaintTarget[]
}

type Mapping = {
  project: Composition
  items: ReadonlyMap<unknown, Clip>
  clipIds: ReadonlySet<unknown>
}

/** Everything saved that may hold a palette colour and is either drawn or missed. */
export function* mapProjectPalette(
  document: SavedRecord,
  project: Composition,
): Generator<PaletteMappingEntry> {
  // Resolved before anything is yielded, so the writes that the consumer makes between two entries
  // cannot affect which palette a clip follows.
  const { projectColors, colorsByClip } = colorsInForceOf(document)
  const background = customDataValue(document, 'sceneBackgroundProject')
  if (background)
    yield backdropEntry(background, project.timeline.backdrop, projectColors, 'project')

  const clips = storedClipsOf(document).map(({ clip }) => clip)
  const mapping = {
    project,
    items: clipItemsOf(project),
    clipIds: new Set(clips.map(({ id }) => id)),
  }
  for (const clip of clips) {
    const colors = colorsByClip.get(clip.id)
    // An empty map stands for no palette or a refused one, and such a clip yields nothing, so none
    // of its colours is reported either.
    if (colors?.size) yield* clipEntries(clip, colors, mapping)
  }
}

function colorsInForceOf(document: SavedRecord) {
  let projectColors: Colors = new Map()
  const colorsByClip = new Map<unknown, Colors>()
  for (const { kind, palette, clipIds } of paletteScopes(document)) {
    const colors = colorsOf(palette)
    if (kind === 'project') projectColors = colors
    // The first scope that lists a clip wins. A clip in two groups with palettes therefore follows
    // the group that comes first among the saved clips.
    for (const id of clipIds) if (!colorsByClip.has(id)) colorsByClip.set(id, colors)
  }
  return { projectColors, colorsByClip }
}

function colorsOf(palette: unknown): Colors {
  try {
    // A missing palette gives `undefined`, which becomes an empty map so that callers only need to
    // look at the size.
    return boundPaletteSlots(palette) ?? new Map()
  } catch {
    // The conversion reports a malformed palette where it reads it.
    return new Map()
  }
}

function clipItemsOf(project: Composition): Map<unknown, Clip> {
  const items = new Map<unknown, Clip>()
  for (const layer of allLayers(project)) {
    for (const { item } of walkItems(layer.clips)) {
      // Groups and effects are left out of the lookup, so their saved clips take the branch for
      // clips without an item in `clipEntries`.
      if (item.kind !== 'group' && item.kind !== 'effect') items.set(item.id, item)
    }
  }
  return items
}

function backdropOf(item: Clip | undefined): Backdrop | undefined {
  return item && 'backdrop' in item ? item.backdrop : undefined
}

function fragmentOf(clip: SavedRecord) {
  return { layers: [{ clips: [clip] }] }
}

function backdropEntry(
  saved: unknown,
  backdrop: Backdrop | undefined,
  colors: Colors,
  ownerId: string,
): PaletteMappingEntry {
  // The key `projectBackground` is one that the colour walk looks for at the root, and it must
  // agree with the base path in `targetsOf`. Scene backgrounds of single clips are wrapped under
  // the same key, and only the owner tells them apart.
  return {
    source: { projectBackground: saved },
    colors,
    owner: `${ownerId}.backdrop`,
    targetsOf: (match) => backdropPaintTargets(saved, backdrop, '$.projectBackground', match),
  }
}

function* clipEntries(
  clip: SavedRecord,
  colors: Colors,
  mapping: Mapping,
): Generator<PaletteMappingEntry> {
  const owner = String(clip.id)
  const whole = { source: fragmentOf(clip), colors, owner }
  if (clip.type === 'CaptionClip') {
    const video = mapping.items.get(customDataValue(clip, 'videoClipId'))
    const { captions } = mapping.project
    const override = video?.kind === 'video' ? video.captioned : undefined
    // Caption colours are drawn through the settings of the linked video. Without that video or a
    // project caption style there is nothing to link, and the clip ends here without an issue.
    if (!override || !captions) return
    yield {
      ...whole,
      targetsOf: (match) => captionTargets(clip, override, captions, keyOf(match), match),
    }
    return
  }
  // Comes before the item lookup because this palette is drawn by the backdrop of another owner,
  // so it matters even when the clip itself has no converted item.
  yield* companionEntries(clip, colors, mapping)

  const item = mapping.items.get(clip.id)
  if (!item) {
    // A copy that a layout draws as a cell has no paints of its own; other clips are gone anyway.
    const isCell = !UNCOLOURED_TYPES.has(clip.type) && customDataValue(clip, 'layoutLink')
    // The empty target list makes the consumer report each matched colour of the cell, apart from
    // those it knows are never drawn.
    if (isCell) yield { ...whole, targetsOf: () => [] }
    return
  }
  const background = customDataValue(clip, 'sceneBackground')
  if (background) yield backdropEntry(background, backdropOf(item), colors, owner)
  const targetsOf = (match: SlotMatch) => itemTargets(clip, item, colors, match)
  if (item.kind !== 'lottie') {
    yield { ...whole, targetsOf }
    return
  }
  // The animation's own colours are bound by its overrides.
  const customData = [[TEMPLATE_BACKGROUND, customDataValue(clip, TEMPLATE_BACKGROUND)]]
  // This fragment has neither type nor style, so the walk meets only the template background. Its
  // pair form is the one in which saved custom data is read, and the resulting path starts with
  // `customData.`, which `itemTargets` checks first.
  yield {
    source: fragmentOf({ customData }),
    colors,
    owner: `${owner}.authoringBackdrop`,
    targetsOf,
  }
}

function* companionEntries(
  clip: SavedRecord,
  colors: Colors,
  { project, items, clipIds }: Mapping,
): Generator<PaletteMappingEntry> {
  const ownerId = customDataValue(clip, 'motionBackgroundOwnerId')
  const palette = customDataValue(clip, 'motionBackgroundPalette')
  const isProjects = ownerId === PROJECT_OWNER_ID
  // The palette counts only when its owner is the project or a clip that was saved. With any other
  // owner nothing is yielded or reported.
  if (!palette || !(isProjects || clipIds.has(ownerId))) return
  const backdrop = isProjects ? project.timeline.backdrop : backdropOf(items.get(ownerId))
  yield {
    source: fragmentOf({ customData: [['motionBackgroundPalette', palette]] }),
    colors,
    owner: `${clip.id}.palette`,
    targetsOf: ({ sourcePath }) => ownedPaletteTargets(palette, backdrop, sourcePath),
  }
}

/** The path of a colour below its clip. */
function keyOf({ sourcePath }: SlotMatch): string {
  // For example, `$.layers[0].clips[0].style.fill` becomes `style.fill`.
  return sourcePath.slice(CLIP_PATH.length)
}

function itemTargets(
  clip: SavedRecord,
  item: Clip,
  colors: Colors,
  match: SlotMatch,
): PaintTarget[] {
  const key = keyOf(match)
  if (key.startsWith('customData.')) {
    const saved = customDataValue(clip, TEMPLATE_BACKGROUND)
    const basePath = `${CLIP_PATH}customData.${TEMPLATE_BACKGROUND}`
    return backdropPaintTargets(saved, backdropOf(item), basePath, match)
  }
  if (item.kind === 'text') {
    const { fill } = recordOrEmpty(clip.style)
    if (key !== 'style.fill' || typeof fill !== 'string')
      return textTargets(clip, item.text, key, match)
    // The older editor compared a text's fill letter by letter, so a short form follows no slot.
    const bound = paletteSlotOfColor(fill, colors)
    // The strict lookup may replace the match it was given. When it finds no slot, `LEFT_ALONE`
    // keeps the fill as it is and also keeps it out of the issues.
    return bound ? textTargets(clip, item.text, key, { ...match, ...bound }) : [LEFT_ALONE]
  }
  const stroke = 'stroke' in item ? item.stroke : undefined
  const isBorder = key === 'style.borderColor' && clip.type === 'FrameClip'
  if (!stroke || !(isBorder || key === 'style.strokeColor')) return []
  // Replaces the paint of the converted stroke in place. A frame reaches it through
  // `style.borderColor` or `style.strokeColor`, other clips only through the latter.
  return [() => (stroke.paint = { slot: match.slot })]
}
