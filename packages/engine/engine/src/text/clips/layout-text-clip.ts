/*
 * Lays out a text clip as a cached sprite and reports both the box that places it and the box of
 * the text itself. Each layout is stored for its owner under a key made of everything that shapes
 * it. With fixed bounds the text is laid out once to measure it and again with the padding that
 * fills the bounds. Without them, a text whose size may change is also laid out unanimated, to get
 * a box that holds still.
 */
import type { TextDefinition, TextStyle } from '@kavrix/editor-document'

import type { Edges } from '../backgrounds/index.ts'
import { auditFontCoverage } from '../fonts/index.ts'
import {
  cachedTextSprite,
  layoutGeneration,
  type LayoutOwner,
  passOf,
  type TextBounds,
  type TextLayout,
} from '../raster/index.ts'
import { type BackgroundPoses, poseListOf } from './background-poses.ts'
import { type TextClipRequest, textureKeysOf } from './text-clip-request.ts'
import { createTextSprite } from './text-sprite.ts'
import { type KeyedTrackState, stylesOf, textTrackState } from './track-state.ts'

export type TextClipLayout = {
  /**
   * The key of the track state this was laid out for; `renderTextClip` reuses a prepared layout
   * only if it matches.
   */
  key: string
  layout: TextLayout
  /** The box by which the clip is placed. */
  layoutBounds: TextBounds
  /** The box that the text itself takes. */
  contentBounds: TextBounds
}

/**
 * Calls without an owner share this one, and so share their cached layouts.
 */
const DEFAULT_OWNER: LayoutOwner = {}
/**
 * The part of the free space that goes before the text; the rest goes after it.
 */
const SHARE_LEFT = { left: 0, center: 0.5, justify: 0.5, right: 1 }
const SHARE_ABOVE = { top: 0, center: 0.5, bottom: 1 }

export function layoutTextClip(
  owner: LayoutOwner = DEFAULT_OWNER,
  request: TextClipRequest,
  { state, key }: KeyedTrackState = textTrackState(request),
): TextClipLayout {
  auditFonts(request.definition)
  const { palette, textures, bounds } = request
  const { renderMode } = state
  const layoutOf = (
    text: TextDefinition,
    neutralFill: boolean,
    poses: BackgroundPoses,
    padding?: Edges,
  ) => {
    // A Map turns into `{}` in JSON, so the poses enter the key as a list. Without it, layouts
    // with different poses would share one entry.
    const poseList = poseListOf(stylesOf(text), poses)
    const parts = [
      'layout',
      text,
      palette,
      neutralFill,
      renderMode,
      poseList,
      padding,
      textureKeysOf(textures),
    ]
    const create = () =>
      createTextSprite(text, palette, neutralFill, renderMode, poses, padding, textures)
    return cachedTextSprite(owner, JSON.stringify(parts), create, passOf(owner))
  }

  const isTinted = state.animations.some(
    ({ disabled, steps }) => !disabled && steps.some(({ pose }) => pose.fillColor !== undefined),
  )
  const animated = (padding?: Edges) => layoutOf(state.definition, isTinted, state.poses, padding)
  if (bounds) {
    const contentBounds = { ...animated().bounds }
    const layout = animated(paddingToFill(bounds, contentBounds, state.definition.style))
    return { key, layout, layoutBounds: layout.bounds, contentBounds }
  }
  // A box that followed keyframed sizes would move the text while it grows.
  const steady = changesSize(request.definition) && layoutOf(request.definition, false, new Map())
  // Called without padding, as there is no box to fill.
  const layout = animated()
  return {
    key,
    layout,
    layoutBounds: (steady || layout).bounds,
    contentBounds: { ...layout.bounds },
  }
}

export const textContentBounds = (
  owner: LayoutOwner | undefined,
  request: TextClipRequest,
): TextBounds => layoutTextClip(owner, request).contentBounds

/** Puts the box's left and top edge on whole units, where the glyphs stay sharp. */
export function paddingToFill(
  box: { width: number; height: number },
  text: TextBounds,
  { align = 'left', verticalAnchor = 'center' }: TextStyle,
): Edges {
  // Rounds the box's edge, not the padding: with the text at 10.3, a slack of 20 and a share of
  // 0.5, the edge goes from 0.3 to 0 and the padding is 10.3. The limits keep the result between 0
  // and the slack.
  const before = (edge: number, slack: number, share: number) =>
    Math.min(slack, Math.max(0, edge - Math.round(edge - slack * share)))
  const slackX = Math.max(0, box.width - text.width)
  const slackY = Math.max(0, box.height - text.height)
  const left = before(text.x, slackX, SHARE_LEFT[align])
  const top = before(text.y, slackY, SHARE_ABOVE[verticalAnchor])
  // Right and bottom take what is left, so each axis adds up to its slack. A text larger than the
  // box has no slack and gets no padding.
  return [top, slackX - left, slackY - top, left]
}

const changesSize = ({ animation = {}, spacingReveal }: TextDefinition): boolean =>
  Object.values(animation).some(Boolean) || spacingReveal?.lineHeight !== undefined

const audited = new WeakMap<TextDefinition, number>()

function auditFonts(definition: TextDefinition): void {
  const generation = layoutGeneration()
  // The same definition object is audited again only after the layout generation has changed.
  if (audited.get(definition) === generation) return
  audited.set(definition, generation)
  const { value, style, runs } = definition
  // The whole value is checked in the block style first, then each run with its own font fields,
  // falling back to the block's.
  for (const run of [{ start: 0, end: value.length, style }, ...runs]) {
    const {
      fontFamily = style.fontFamily,
      fontWeight = style.fontWeight,
      fontStyle = style.fontStyle,
    } = run.style
    auditFontCoverage(value.slice(run.start, run.end), fontFamily, fontWeight, fontStyle)
  }
}
