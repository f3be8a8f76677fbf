/*
 * Builds the sprite of a caption block for one moment. captionLookOf collects what the picture
 * depends on, captionLayoutKeyOf turns that into a string for comparing looks, and
 * buildCaptionLayout makes the text object from it. The base style is set at construction, and the
 * styles of active lines and words are then laid over it in that order.
 */
import {
  type ActiveTextStyle,
  type CaptionSettings,
  type PaletteSlots,
} from '@kavrix/editor-document'

import {
  type BackgroundPoses,
  backgroundPoses,
  poseListOf,
  type TextTextures,
  textureKeysOf,
  toRichTextStyle,
} from '../clips/index.ts'
import type { TextLayout } from '../raster/index.ts'
import type { CaptionBlock } from './caption-blocks.ts'
import type { CaptionMeasure } from './caption-measure.ts'
import { type CaptionMoment, styledIndexesOf } from './caption-moment.ts'
import { CaptionTextObject } from './caption-text-object.ts'

/** Everything that a built caption depends on. */
export type CaptionLook = {
  settings: CaptionSettings
  block: CaptionBlock
  /**
   * Indexes into the words of the whole block, counted across its lines.
   */
  styledWords: number[]
  styledLines: number[]
  poses: BackgroundPoses
  palette: PaletteSlots
  textures: TextTextures
}

export function captionLookOf(
  settings: CaptionSettings,
  moment: CaptionMoment,
  palette: PaletteSlots,
  textures: TextTextures,
): CaptionLook {
  const { block, contentTicks, blockClock, word, line } = moment
  // The three calls share one collection of poses. Each style runs on its own clock: the base on
  // the block, the others on the active line and word.
  const poses = backgroundPoses([settings.style], blockClock.elapsed, blockClock.duration)
  backgroundPoses([settings.activeLine], line.clock.elapsed, line.clock.duration, poses)
  backgroundPoses([settings.activeWord], word.clock.elapsed, word.clock.duration, poses)
  const styledWords = styledIndexesOf(word, contentTicks, settings.keepWordStyle)
  const styledLines = styledIndexesOf(line, contentTicks, settings.keepLineStyle)
  return { settings, block, styledWords, styledLines, poses, palette, textures }
}

/**
 * Poses and textures are taken out and added in a form made for the key. Every other field goes in
 * as JSON, so a new field of the look joins the key by itself but must survive being written as
 * JSON.
 */
export function captionLayoutKeyOf({ poses, textures, ...plain }: CaptionLook): string {
  const { style, activeLine, activeWord } = plain.settings
  const poseList = poseListOf([style, activeLine, activeWord], poses)
  return JSON.stringify(['caption-layout', plain, poseList, textureKeysOf(textures)])
}

function containerSizeOf({ textWidth, lines }: CaptionBlock, measure: CaptionMeasure) {
  const [top, right, bottom, left] = measure.padding
  // Two lines with a pitch of 50, a line box of 60 and a padding of 10 above and below are 50 + 60
  // + 20 = 130 high.
  return {
    width: textWidth + right + left,
    height: (lines.length - 1) * measure.linePitch + measure.lineBoxHeight + top + bottom,
  }
}

export function buildCaptionLayout(
  look: CaptionLook,
  measure: CaptionMeasure,
): TextLayout<CaptionTextObject> {
  const { settings, block, palette, poses, textures } = look
  const containerSize = containerSizeOf(block, measure)
  const sprite = new CaptionTextObject({
    lines: block.lines.map(({ words }) => words.map(({ text }) => text)),
    style: toRichTextStyle(settings.style, palette, { poses, textures }),
    containerSize,
    charSplit: settings.animations?.some(({ split }) => split.by === 'char'),
  })
  // Active styles are partial, so the base font size is passed along. A missing style counts as an
  // empty one.
  const activeStyleOf = (style: ActiveTextStyle = {}) =>
    toRichTextStyle(style, palette, {
      role: 'active',
      fontSize: settings.style.fontSize,
      poses,
      textures,
    })

  const lineStyle = activeStyleOf(settings.activeLine)
  // Indexes from the look must match the order of lines in the sprite, which follows the block.
  for (const line of look.styledLines.map((index) => sprite.lines[index]!)) {
    const words = sprite.words.filter(({ parent }) => parent === line)
    sprite.applyTextStyleTo(words, lineStyle)
    sprite.applyLayoutTo(words, [line], lineStyle)
    sprite.applyBackgroundTo([line], lineStyle)
  }
  // Words come after lines, so that the active word's style is applied on top of its line's.
  const wordStyle = activeStyleOf(settings.activeWord)
  for (const word of look.styledWords.map((index) => sprite.words[index]!)) {
    sprite.applyStyleTo([word], wordStyle)
    sprite.applyLayoutTo([word], [], wordStyle)
  }
  // Has to follow the loops, since they change text and backgrounds that it draws from.
  sprite.refreshBackground()
  return { sprite, bounds: { x: 0, y: 0, ...containerSize } }
}
