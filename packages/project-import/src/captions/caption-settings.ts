/*
 * Gathers the settings of one stored caption clip from its config, style, custom data and row,
 * fills in defaults and validates the result as a whole. Text looks and placement are worked out
 * by helpers, which turn saved pixels into shares of the font size or the display. Problems with
 * single style fields go to the reporter, while an invalid result throws and is left to the
 * caller.
 */
import {
  type CaptionAnimation,
  CaptionOverride,
  type CaptionPlacement,
  type Composition,
} from '@kavrix/editor-document'
import { fontSizeValue, legacySecondsToTicks } from '@kavrix/engine/catalogue'

import type { AddAsset } from '../asset-request.ts'
import type { ReportIssue } from '../issues/index.ts'
import { customDataValue, listOf, recordOrEmpty, type SavedRecord } from '../saved-values.ts'
import { convertTextPaint, styleReporter, validated } from '../text/index.ts'

export type StoredCaption = { clip: SavedRecord; clipId: string; layer: SavedRecord; path: string }

/** Everything of a caption but its words and its span. Throws when that is no valid setting. */
export function captionSettingsOf(
  caption: StoredCaption,
  animations: CaptionAnimation[],
  display: Composition['display'],
  addAsset: AddAsset,
  report: ReportIssue,
): CaptionOverride {
  const { clip, layer } = caption
  const config = recordOrEmpty(clip.config)
  const style = recordOrEmpty(clip.style)
  const reference = recordOrEmpty(customDataValue(clip, 'captionReference'))
  // Defaults are written out so that a caption without a field and one that saves the default come
  // out equal when captions are compared. A saved width is a percentage: 80 becomes 0.8.
  return validated(CaptionOverride, {
    ...stylesOf(caption, addAsset, report),
    keepWordStyle: config.keepWordStyle ?? false,
    keepLineStyle: config.keepLineStyle ?? false,
    layout: {
      maxLines: config.maxLines ?? 2,
      maxWordsPerLine: config.maxWordsPerLine ?? 5,
      maxWidth: Number(config.maxWidth ?? 50) / 100,
      breakOnSilenceTicks: legacySecondsToTicks(config.maxSilentDuration ?? 1),
    },
    placement: placementOf(style, display),
    animations,
    opacity: style.alpha ?? 1,
    hidden: layer.visible === false || clip.isVisible === false,
    locale: textOf(customDataValue(clip, 'subtitleLocale')),
    presetId: textOf(customDataValue(clip, 'captionStyleId') ?? reference.captionStyleId),
  })
}

function stylesOf({ clip, clipId, path }: StoredCaption, asset: AddAsset, report: ReportIssue) {
  const config = recordOrEmpty(clip.config)
  // The base style of the config wins over the clip's own style, so a fill of #222 there replaces
  // #111.
  const base = { ...recordOrEmpty(clip.style), ...recordOrEmpty(config.baseStyle) }
  const reportAt = (prefix: string) =>
    styleReporter(report, `${path}.${prefix}`, clipId, 'caption text style')
  // The look of the active word or line is partial: it holds only what is set for it. It still
  // needs the base, for example to turn a radius of 10 at font size 40 into 0.25.
  const activeStyleOf = (field: string, around: 'word' | 'line') =>
    convertTextPaint(config[field], false, reportAt(`config.${field}`), {
      around,
      fontSize: fontSizeValue(base.fontSize),
      asset,
      inherit: base,
      partial: true,
    })
  return {
    style: convertTextPaint(base, false, reportAt('style'), { asset }),
    activeWord: activeStyleOf('activeWordStyle', 'word'),
    activeLine: activeStyleOf('activeLineStyle', 'line'),
  }
}

function placementOf(
  style: SavedRecord,
  { width, height }: Composition['display'],
): CaptionPlacement {
  // A missing coordinate falls back to the centre, each axis for itself. On a display of 1080 by
  // 1920, [540, 1440] gives 0.5 and 0.75.
  const [x = width / 2, y = height / 2] = listOf(style.position).map(Number)
  const [scaleX = 1, scaleY = 1] = listOf(style.scale).map(Number)
  // A scale of 1 and a rotation of 0 are left out, so that saving them or not gives the same
  // placement.
  return {
    x: x / width,
    y: y / height,
    ...(scaleX !== 1 && { scaleX }),
    ...(scaleY !== 1 && { scaleY }),
    ...(Boolean(style.rotation) && { rotation: Number(style.rotation) }),
  }
}

/**
 * Saved ids may be numbers, so 7 becomes '7'; null counts as absent.
 */
function textOf(value: unknown): string | undefined {
  return value === undefined || value === null ? undefined : String(value)
}
