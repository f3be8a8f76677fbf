/*
 * Renders the caption block at one moment into a texture, along with the bounds and placement
 * needed to show it. Words are broken into blocks first, then the block on screen gives the
 * moment, the look and the cache key under which the compositor is asked for the picture.
 * Measurements, line breaks and layouts are cached apart from the finished picture, so frames that
 * differ only in animation share one layout. Because of that sharing, poses are reset before each
 * drawing.
 */
import {
  type CaptionPlacement,
  type PaletteSlots,
  type ResolvedCaptions,
  type Tick,
  ticksToSeconds,
} from '@kavrix/editor-document'

import {
  type Compositor,
  type CompositorTexture,
  requestComposite,
} from '../../compositor/index.ts'
import { type TextTextures, travelsPerEm } from '../clips/index.ts'
import {
  blurMarginOf,
  cachedTextLayout,
  cachedTextSprite,
  passOf,
  type TextBounds,
  TextRaster,
} from '../raster/index.ts'
import { resetUnitPoses } from '../rich-text/index.ts'
import { animationKeyOf, applyCaptionAnimations } from './caption-animations.ts'
import { breakCaptionIntoLines, findActiveCaptionBlock } from './caption-blocks.ts'
import { buildCaptionLayout, captionLayoutKeyOf, captionLookOf } from './caption-layout.ts'
import { captionContainerWidth, measureCaptionStyle } from './caption-measure.ts'
import { captionMomentOf } from './caption-moment.ts'
import { identityOf, shownWordsOf } from './shown-words.ts'

export type CaptionFrame = {
  /** Lives until the end of the visual pass; drawn upright with `flipY`. */
  handle: CompositorTexture
  layoutBounds: TextBounds
  renderedBounds: TextBounds
  placement: CaptionPlacement
  placementOffset: { x: number; y: number }
  opacity?: number
}

/** The captions of a clip at a moment of its content; nothing while no block is on screen. */
export function renderCaptionFrame(
  compositor: Compositor,
  captions: ResolvedCaptions,
  contentTicks: Tick,
  sinceSpanStart: Tick,
  captionStart: Tick,
  speed: number,
  displayWidth: number,
  palette: PaletteSlots = {},
  textures: TextTextures = new Map(),
  renderScale = 1,
): CaptionFrame | undefined {
  const { settings, fromTicks, toTicks, hidden } = captions
  // The span includes its start and excludes its end.
  if (hidden || contentTicks < fromTicks || contentTicks >= toTicks) return undefined
  const { measure, blockAt, containerWidth } = lineBreakingOf(
    compositor,
    captions,
    displayWidth,
    palette,
  )
  const block = blockAt(contentTicks)
  if (!block) return undefined

  const { animations = [], placement, opacity } = settings
  // Content passes `speed` times as fast as the timeline: 30 ticks of content at speed 2, from a
  // caption start of 100, give 115.
  const timelineTicks = captionStart + (contentTicks - fromTicks) / speed
  const moment = captionMomentOf(block, { contentTicks, sinceSpanStart, timelineTicks, speed })
  const look = captionLookOf(settings, moment, palette, textures)
  const layoutKey = captionLayoutKeyOf(look)
  // Two moments with the same layout and the same animation keys share one picture.
  const progress = animations.map((animation) => animationKeyOf(animation, moment))
  const key = JSON.stringify(['captions', layoutKey, progress, renderScale])

  const { handle, metadata } = requestComposite(compositor, key, () => {
    const build = () => buildCaptionLayout(look, measure)
    const layout = cachedTextSprite(compositor, layoutKey, build, passOf(compositor))
    const { elapsed, duration } = moment.blockClock
    const travels = animations.some(({ phase, split }) => phase === 'loop' && travelsPerEm(split))
    // Half the room that the container leaves beside this block: 50 for a container of 300 and a
    // layout of 200. The container width is asked for only when a loop travels, as it needs the
    // line breaks of all shown words.
    const start = travels ? (containerWidth() - layout.bounds.width) / 2 : 0
    // The cached layout still holds the poses of the frame drawn last, and scrubbing back would
    // show them.
    resetUnitPoses(layout)
    layout.sprite.setBackgroundTime(ticksToSeconds(elapsed), ticksToSeconds(duration))
    applyCaptionAnimations(layout, animations, moment, { start, em: measure.fontSize })
    const { width, height, render, ...bounds } = TextRaster(
      compositor,
      layout,
      blurMarginOf(animations),
      layout.bounds,
      renderScale,
    )
    return { width, height, render, metadata: bounds }
  })
  // Placement and opacity are read from the settings for every frame and are not named in the key
  // directly; they tell how to show the picture, not what is in it.
  return { handle, ...metadata, placement, placementOffset: measure.placementOffset, opacity }
}

function lineBreakingOf(
  compositor: Compositor,
  captions: ResolvedCaptions,
  displayWidth: number,
  palette: PaletteSlots,
) {
  const { settings } = captions
  const { style, layout, activeWord, activeLine, animations } = settings
  // The palette is part of every key, so a changed palette never meets values made with the old
  // one.
  const cached = <Value>(key: unknown[], create: () => Value) =>
    cachedTextLayout(compositor, JSON.stringify([...key, palette]), create, passOf(compositor))

  const shown = shownWordsOf(captions)
  const measure = cached(['caption-measurements', style], () => measureCaptionStyle(style, palette))
  // Padding at index 1 and 3 is that of the sides: 400 × 0.8 with 20 on each leaves 280 for text.
  const maxWidth = displayWidth * layout.maxWidth - measure.padding[1] - measure.padding[3]
  const blocksOf = (words: typeof shown, withBreaks?: Set<number>) =>
    breakCaptionIntoLines(
      words,
      layout,
      maxWidth,
      measure.measureLine,
      style.textTransform,
      withBreaks,
    )
  return {
    measure,
    // Breaks are cached by the identity of the word list, not its content: an equal but newly made
    // array counts as another list and is broken again.
    blockAt: (time: Tick) =>
      findActiveCaptionBlock(shown, time, layout, (words, withBreaks) =>
        cached(['caption-blocks', identityOf(words), layout, maxWidth, style], () =>
          blocksOf(words, withBreaks),
        ),
      ),
    // Measures every block of the shown words, not just the active one, so the width stays the
    // same as blocks change. The key holds all settings, since active styles and animations can
    // also affect the width.
    containerWidth: () =>
      cached(['caption-container', identityOf(shown), settings, maxWidth], () =>
        captionContainerWidth(
          blocksOf(shown),
          style,
          activeWord,
          activeLine,
          animations,
          palette,
          measure,
        ),
      ),
  }
}
