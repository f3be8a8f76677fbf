/*
 * Translates a caption style record into what a preview works with: numbers for grouping words
 * into pages, animation kinds and durations, and CSS for the container, line and active word.
 * Missing fields get their defaults here. Lengths become shares of the container's width, so the
 * same style fits a preview of any size. The canvas painter uses the grouping and animation part
 * of the result and reads looks from the record itself.
 */
import type { CSSProperties } from 'react'

import { captionFontWeight, fontStackOf } from './caption-fonts.ts'
import {
  boxInsetsOf,
  CAPTION_DESIGN_WIDTH,
  type CaptionStylePart,
  type CaptionStyleRecord,
  dropShadowOf,
} from './caption-style-record.ts'

type AnimationKind = 'pop' | 'reveal' | 'none'

export type CaptionPreviewStyle = ReturnType<typeof captionStylePreview>

/** What a preview needs of a style: its grouping, its animations and its look as page styles. */
export function captionStylePreview(record: CaptionStyleRecord) {
  // Defaults replace missing values only: a `maxLines` of 0 comes through and is raised to one
  // word per page below.
  const { scale = 1, baseStyle = {}, maxLines = 2, maxWordsPerLine = 5 } = record
  const wordAnimation = animationKindOf(record.wordAnimation)
  // The record's line animation goes by the name of page animation from here on. A pop also
  // reveals: any kind but 'none' hides what has not been reached yet.
  const pageAnimation = animationKindOf(record.lineAnimation)
  return {
    fontFamily: baseStyle.fontFamily,
    wordsPerPage: Math.max(1, maxLines * maxWordsPerLine),
    wordsPerLine: Math.max(1, maxWordsPerLine),
    maxGapSecs: record.maxSilentDuration ?? 1,
    container: { maxWidth: '92%', textAlign: 'center' } satisfies CSSProperties,
    base: { ...boxStyleOf(baseStyle, scale), ...letteringOf(baseStyle, scale) },
    activeLine: boxStyleOf(record.activeLineStyle ?? {}, scale),
    // The active word's box has to clear the stroke.
    activeWord: boxStyleOf(
      record.activeWordStyle ?? {},
      scale,
      (baseStyle.strokeThickness ?? 0) / 2,
    ),
    revealsWords: wordAnimation !== 'none',
    revealsLines: pageAnimation !== 'none',
    wordAnimation,
    pageAnimation,
    wordAnimationDuration: record.wordAnimationDuration ?? 0.15,
    lineAnimationDuration: record.lineAnimationDuration ?? 0.2,
    loopAnimation: record.loopAnimation === 'wave' ? ('wave' as const) : ('none' as const),
    loopAnimationDuration: record.loopAnimationDuration ?? 1.6,
    loopAnimationAmplitude: record.loopAnimationAmplitude ?? 14,
  }
}

/**
 * An unknown name, such as 'spin', counts as no animation.
 */
const animationKindOf = (value: string | undefined): AnimationKind =>
  value === 'pop' || value === 'reveal' ? value : 'none'

/**
 * 54 design pixels at scale 1 are 54 / 1080 * 100 = 5cqw. The unit needs an ancestor that is a
 * size container, as wide as the frame.
 */
const toContainerUnits = (length: number, scale: number) =>
  `${((length * scale) / CAPTION_DESIGN_WIDTH) * 100}cqw`

function boxStyleOf(part: CaptionStylePart, scale: number, extraInset = 0): CSSProperties {
  const units = (length: number) => toContainerUnits(length, scale)
  // Only what is set gets written, so a line or word style overrides no more than it names.
  // Padding and radius come with a background colour only, and the extra inset is scaled like the
  // padding.
  return {
    ...(!!part.fill && { color: part.fill }),
    ...(!!part.fontSize && { fontSize: units(part.fontSize) }),
    ...(!!part.backgroundColor && {
      backgroundColor: part.backgroundColor,
      padding: boxInsetsOf(part, extraInset).map(units).join(' '),
      borderRadius: units(part.borderRadius ?? 0),
    }),
  }
}

function letteringOf(style: CaptionStylePart, scale: number): CSSProperties {
  const { fontFamily, fontWeight, fontStyle, lineHeight, letterSpacing, strokeThickness } = style
  const units = (length: number) => toContainerUnits(length, scale)
  const shadow = dropShadowOf(style)
  // With a family, the weight moved to a hosted one is spread later and replaces the raw one. The
  // paint order puts the fill over the stroke, which would otherwise cover the inner edge of the
  // letters.
  return {
    fontWeight,
    fontStyle,
    lineHeight,
    textTransform: style.textTransform as CSSProperties['textTransform'],
    ...(!!fontFamily && {
      fontFamily: fontStackOf(fontFamily),
      fontWeight: captionFontWeight(fontFamily, fontWeight),
    }),
    ...(!!letterSpacing && { letterSpacing: `${letterSpacing}em` }),
    ...(!!strokeThickness && {
      WebkitTextStroke: `${units(strokeThickness)} ${style.stroke || '#000000'}`,
      paintOrder: 'stroke fill',
    }),
    ...(shadow && {
      textShadow: `${units(shadow.x)} ${units(shadow.y)} ${units(shadow.blur)} ${shadow.color}`,
    }),
  }
}
