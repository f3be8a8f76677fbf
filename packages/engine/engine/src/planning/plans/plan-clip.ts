/*
 * Plans how one clip is drawn at the context's time: its box, effects, padding, source, overlays
 * and color tables. planClipItem applies the keyframes first, then picks the effects, then adds
 * either a text source or, through addMedia, a media source with what depends on it. Along the way
 * it writes to the context that the whole frame shares: shaders in use, extra demands and missing
 * assets. Boxes are lazy fields, so a text that sizes itself is not measured until something reads
 * its placement. In "edge" mode a clip is also planned outside its own time, for transitions.
 */
import {
  contentTicksAt,
  type FramedClip,
  isFramedClip,
  type LottieClip,
  type TextClip,
  type Tick,
  ticksToSeconds,
  type VisualClip,
} from '@kavrix/editor-document'

import type { Size } from '../../compositor/index.ts'
import { styleFontFamilies } from '../../text/fonts/index.ts'
import { GLYPH_MASK_FAMILY } from '../../text/masks/index.ts'
import { activeEffectsAt, isWindowOpen, totalPaddingOf } from './active-effects.ts'
import type { Placement, PlannedClip, PlannedTable } from './frame-plan.ts'
import { keyframedClip } from './keyframed-items.ts'
import { foldReflections, intrinsicBoxOf, placementsOf, withLazyField } from './placements.ts'
import { planOverlay } from './plan-overlay.ts'
import { planSource, shownElapsedOf, type SourceUse } from './plan-source.ts'
import {
  addEffectShader,
  findAsset,
  type ItemScope,
  type PlanningContext,
  sourceKey,
} from './planning-context.ts'
import { isStillImage } from './project-media.ts'
import { drawnScaleOfPlacements, sourceWindowOfPlacements } from './scales.ts'
import type { SourceView } from './source-demand.ts'
import { collectBackgroundTextures, textLayoutInput, textStylesOf } from './text-input.ts'

type MediaClip = FramedClip | LottieClip
type Moment = Pick<PlannedClip, 'elapsedTicks' | 'contentTicks' | 'palette' | 'textures'>

/**
 * Content ticks that pass per timeline tick; a kind without a speed, or one left unset, counts as
 * 1.
 */
export const speedOf = (clip: VisualClip): number => ('speed' in clip ? (clip.speed ?? 1) : 1)

/** Where a time of a clip's content lies on the timeline. */
export const timelineTicksOf = (clip: VisualClip, startTicks: Tick, contentTicks: Tick): Tick =>
  startTicks + (contentTicks - clip.contentInTicks) / speedOf(clip)

/**
 * Measuring and drawing both take their input from here, so the measured box fits the text that is
 * drawn.
 */
const layoutInputOf = (clip: TextClip, moment: Moment) =>
  textLayoutInput(clip, moment.contentTicks, moment.elapsedTicks, moment.palette, moment.textures)

/**
 * Applies the keyframes and settles the box. Only a text with intrinsic sizing needs its content
 * measured for that, so only its transform is put off until it is read.
 */
function drawnClipOf(context: PlanningContext, stored: VisualClip, moment: Moment): VisualClip {
  const clip = keyframedClip(stored, moment.contentTicks)
  if (clip.kind !== 'text' || clip.sizing.mode !== 'intrinsic') {
    // The animation is passed along because a keyframed size may drop below zero, which has to end
    // as a mirrored box of positive size.
    return { ...clip, transform: foldReflections(clip.transform, clip.animation) }
  }
  const { sizing } = clip
  return withLazyField({ ...clip }, 'transform', () => {
    const content = context.measureText(layoutInputOf(clip, moment))
    return foldReflections(intrinsicBoxOf(clip.transform, sizing, content), clip.animation)
  })
}

/**
 * Names the asset and how it plays. An image has no speed or wrap of its own, so it gets "clamp".
 */
function mediumOf(clip: MediaClip): Pick<SourceUse, 'assetId' | 'wrap'> & Partial<SourceUse> {
  if (clip.kind === 'image') return { ...clip.image, wrap: 'clamp' }
  const played = { speed: clip.speed, wrap: clip.wrap }
  if (clip.kind === 'lottie') return { ...clip.lottie, ...played, overrides: clip.overrides }
  return { ...(clip.kind === 'video' ? clip.video : clip.gif), ...played }
}

/**
 * Returns a function of the source's size that tells how large, and which part of, the source is
 * needed. Placements are read at once, which costs no text measuring since this takes media clips
 * only.
 */
function viewsOf(
  { renderScale }: PlanningContext,
  clip: MediaClip,
  { placements, effects, mask }: PlannedClip,
  factor: number,
): SourceUse['viewOf'] {
  const { pose } = placements[0]!
  const isOwnBackdrop = clip.backdrop?.kind === 'blurredSelf'
  const isGraded = isFramedClip(clip) && Boolean(clip.lut ?? clip.colorAdjustments)
  // What works on the source's pixels must look the same however large the clip is drawn.
  const isFixed = isGraded || isOwnBackdrop || effects.length > 0 || pose.animationBlur > 0
  // The blurred backdrop and the glyph mask need the full picture, so no part of it may be left
  // out.
  const isWhole = isOwnBackdrop || mask?.shape === 'glyph'
  const viewOf = (placement: Placement, size: Size): SourceView => ({
    scale: isFixed
      ? renderScale
      : drawnScaleOfPlacements([placement], placement.pose, 'frame', size, factor),
    window: isWhole ? undefined : sourceWindowOfPlacements([placement], 'frame', size),
  })
  return (size) => {
    // The first placement is the clip itself and the others are its cells; the field is left out
    // when there are none.
    const [owner, ...cells] = placements.map((placement) => viewOf(placement, size))
    return { ...owner!, ...(cells.length > 0 && { cells }) }
  }
}

/**
 * Expects a context whose time is the one shown, which addMedia prepares, so that overlays stand
 * still together with a held clip.
 */
function planEffectOverlays(
  context: PlanningContext,
  clip: VisualClip,
  { id, startTicks }: PlannedClip,
  factor: number,
): PlannedClip[] {
  const contentTicks = contentTicksAt(clip, context.timeTicks - startTicks)
  return (clip.effects ?? []).flatMap((window, index) => {
    const { overlay } = window.effect
    if (!overlay || !isWindowOpen(window, contentTicks)) return []
    // The key holds the window's index among the clip's effects, so it stays the same whichever
    // windows are open. Window times are content times: with a speed of 2, no trim and a start at
    // 10 s, a window from 1 s to 6 s begins at 10.5 s and lasts 2.5 s.
    const use = {
      ...overlay,
      key: sourceKey(id, 'effect-overlay', index),
      id,
      kind: 'video' as const,
      mode: overlay.fit,
      startTicks: timelineTicksOf(clip, startTicks, window.fromTicks),
      durationTicks: (window.toTicks - window.fromTicks) / speedOf(clip),
    }
    return [planOverlay(context, use, clip.transform, factor)]
  })
}

/**
 * Color adjustments come before the lookup table in the list, and only the latter has a variable
 * intensity. A lookup table that is not found is left out, while one that is not a still image
 * throws.
 */
function planTables(context: PlanningContext, clip: FramedClip): PlannedTable[] {
  const { id, lut, colorAdjustments: adjustments } = clip
  const tables: PlannedTable[] = []
  if (adjustments) {
    const key = sourceKey(id, 'color-table')
    tables.push({ table: { kind: 'color-table', key, adjustments }, intensity: 1 })
  }
  const asset = lut && findAsset(context, lut.assetId, id)
  if (asset) {
    if (!isStillImage(asset)) throw new Error(`Expected image asset for the lookup table of ${id}`)
    const key = sourceKey(id, 'lut')
    tables.push({ table: { kind: 'table', key, asset }, intensity: lut.intensity })
  }
  if (tables.length > 0) context.shaders.lut = true
  return tables
}

/**
 * Fills in the fields of an item that planClipItem has already built, as the views need its
 * placements, effects and mask.
 */
function addMedia(
  context: PlanningContext,
  item: PlannedClip,
  clip: MediaClip,
  mode: 'clip' | 'edge',
  factor: number,
): void {
  const { id, kind, durationTicks, contentInTicks } = clip
  const { startTicks, palette } = item
  item.source = planSource(context, {
    key: sourceKey(id),
    id,
    kind,
    mode,
    startTicks,
    durationTicks,
    contentInTicks,
    palette,
    ...mediumOf(clip),
    viewOf: viewsOf(context, clip, item, factor),
  })
  // Without a source there is nothing to mask, cover or grade, so those demands are not made
  // either.
  if (!item.source) return
  if (item.mask?.shape === 'glyph') {
    const key = sourceKey(id, 'glyph-mask')
    // Pushed to the context directly because the planned item has no field from which the frame
    // could collect it.
    context.demands.push({ kind: 'text', key, families: [GLYPH_MASK_FAMILY] })
  }
  // In a transition, a clip from 1 s to 2 s seen at 0.7 s is held at 1 s, and its overlays are
  // planned for 1 s too.
  const shownTicks = startTicks + shownElapsedOf(context, { mode, startTicks, durationTicks })
  item.overlays = planEffectOverlays({ ...context, timeTicks: shownTicks }, clip, item, factor)
  if (isFramedClip(clip)) item.tables = planTables(context, clip)
}

export function planClipItem(
  context: PlanningContext,
  stored: VisualClip,
  startTicks: Tick,
  { factor, palette, layerId }: ItemScope,
  mode: 'clip' | 'edge' = 'clip',
): PlannedClip {
  const { id } = stored
  // May be negative or exceed the duration while a transition shows the clip outside its own time.
  const elapsedTicks = context.timeTicks - startTicks
  const contentTicks = contentTicksAt(stored, elapsedTicks)
  const styles = stored.kind === 'text' ? textStylesOf(stored) : undefined
  const textures = styles && collectBackgroundTextures(context.media, styles, context.missing, id)
  const moment = { contentTicks, elapsedTicks, palette, textures }
  const clip = drawnClipOf(context, stored, moment)
  const { durationTicks } = stored
  const shownElapsed = shownElapsedOf(context, { mode, startTicks, durationTicks })
  // Windows are tested at the held time, so an effect on the first or last frame stays on while
  // that frame is held.
  const effects = activeEffectsAt(clip.effects ?? [], contentTicksAt(stored, shownElapsed))
  for (const { shader } of effects) addEffectShader(context, shader)
  const fields: Omit<PlannedClip, 'placements'> = {
    kind: 'clip',
    id,
    layerId,
    clip,
    fit: 'frame',
    blend: clip.blend,
    mask: isFramedClip(clip) ? clip.mask : undefined,
    effects,
    padding: totalPaddingOf(effects),
    effectSeconds: ticksToSeconds(contentTicks / speedOf(clip)),
    tables: [],
    overlays: [],
    startTicks,
    ...moment,
  }
  // Reading this also reads the clip's transform, which measures an intrinsic text.
  const item = withLazyField(fields, 'placements', () =>
    placementsOf(clip, elapsedTicks, contentTicks),
  )
  if (clip.hidden) return item
  if (clip.kind === 'text') {
    const families = styleFontFamilies(styles!)
    item.source = {
      kind: 'text',
      key: sourceKey(id),
      families,
      layout: layoutInputOf(clip, moment),
    }
  } else {
    addMedia(context, item, clip, mode, factor)
  }
  return item
}
