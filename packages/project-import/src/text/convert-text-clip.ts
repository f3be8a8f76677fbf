/*
 * Builds an editor text item from a stored clip. `convertTextClip` reports what it does not
 * recognize, then has `itemOf` gather the parts and validates the result. A faulty animator is
 * reported and left out on its own, while an error that nothing deeper catches costs the whole
 * clip. The order inside `itemOf` matters: tween and animator animations exist before the tracks
 * are converted, the tracks decide what the paint must keep, and the controller's phases come last
 * because they need the clip's duration.
 */
import {
  secondsToTicks,
  type TextAnimation,
  ScheduledTextAnimation,
  TextClip,
  type TextRun,
  TextRunStyle,
  type TextStyle,
} from '@kavrix/editor-document'
import { drawnBackgrounds, fontSizeValue } from '@kavrix/engine/catalogue'

import type { AddAsset } from '../asset-request.ts'
import { errorMessageOf, joinIssuePath, reporterBelow, type ReportIssue } from '../issues/index.ts'
import { listOf, numberOr, recordOrEmpty, type SavedRecord } from '../saved-values.ts'
import { convertLegacyTextAnimation, convertTextAnimator } from './animations/index.ts'
import { convertAnimationController } from './controller/index.ts'
import { normalizeRuns } from './normalize-runs.ts'
import { fieldsOutside } from './stored-fields.ts'
import { styleReporter } from './style-reporter.ts'
import { convertTextPaint, type TextPaintOptions } from './styles/index.ts'
import { convertTextTracks } from './text-tracks.ts'
import { validated } from './validated.ts'

/**
 * A name listed here is only kept from being reported as unknown; listing it does not make
 * `itemOf` read it.
 */
const CLIP_FIELDS = new Set([
  'id',
  'type',
  'name',
  'text',
  'startTime',
  'duration',
  'leftTrim',
  'rightTrim',
  'style',
  'styleRuns',
  'animation',
  'textAnimators',
  'sourcePresetIds',
  'propertyAnimator',
  'animationController',
  'letterSpacingAnimation',
  'lineHeightAnimation',
  'anchorGrouping',
  'groupingAlignment',
  'isVisible',
  'clipMasks',
  'effects',
  'filters',
  'blendMode',
  'wrapMode',
  'subtitlesOffset',
  'customData',
])
const RUN_FIELDS = new Set(['start', 'end', 'style'])
/**
 * Keeps the render scale above zero when the stored scale is 0.
 */
const MIN_RENDER_SCALE = 0.001

type StoredText = { clip: SavedRecord; clipId: string; path: string; report: ReportIssue }

/** A stored text clip as an item, or nothing when it cannot be carried over at all. */
export function convertTextClip(
  clip: SavedRecord,
  report: ReportIssue,
  path: string,
  addAsset: AddAsset,
): TextClip | undefined {
  const stored = { clip, clipId: String(clip.id), path, report }
  const { clipId } = stored
  reportUnknownFields(stored, fieldsOutside(CLIP_FIELDS, clip), path, 'text clip')
  // Masks count whether they are stored as a list or as a record, and an empty one of either kind
  // reports nothing.
  if (listOf(clip.clipMasks).length + Object.keys(recordOrEmpty(clip.clipMasks)).length > 0) {
    report({
      code: 'sdk-only-clip-mask',
      path: `${path}.clipMasks`,
      message: 'Clip masks are SDK-only authoring; text rendered without them',
      details: { clipId },
    })
  }
  // Issues that were reported before an error stay reported, so an omitted clip can have more than
  // the one issue below.
  try {
    return validated(TextClip, itemOf(stored, addAsset))
  } catch (error) {
    report({
      code: 'invalid-clip',
      path,
      message: `${errorMessageOf(error)}; clip omitted`,
      details: { clipId, type: 'CustomTextClip' },
    })
    return undefined
  }
}

function itemOf(stored: StoredText, asset: AddAsset): unknown {
  const { clip, clipId, path, report } = stored
  const storedStyle = recordOrEmpty(clip.style)
  const fontSize = fontSizeValue(storedStyle.fontSize)
  // The order of this list is the order in which the animations are kept: tweens, animators, then
  // the phases added below. The tracks are given the list before those phases join it, so selector
  // tracks can find their animators.
  const animations = [...tweenAnimationsOf(stored), ...animatorAnimationsOf(stored)]
  const reportTrack = reporterBelow(report, `${path}.propertyAnimator`, { clipId })
  // `keep` goes on to the block's paint and to that of every run, so that an effect which only a
  // track switches on survives in both.
  const { keep, ...tracks } = convertTextTracks(clip, fontSize, animations, reportTrack)

  const reportStyle = styleReporter(report, `${path}.style`, clipId, 'text style')
  const style = convertTextPaint(storedStyle, false, reportStyle, { asset, keep })
  style.renderScale = renderScaleOf(storedStyle.scale)
  // The length counts UTF-16 units, and the bounds of the runs are clamped against it.
  const value = String(clip.text ?? '')
  const runs = runsOf(stored, style, value.length, { fontSize, asset, inherit: storedStyle, keep })

  const timing = timingOf(clip)
  animations.push(...phaseAnimationsOf(stored, timing.durationTicks))
  const { position, rotation, alpha } = storedStyle
  if (!Array.isArray(position)) throw new Error('Missing text position')
  return {
    kind: 'text',
    id: clip.id,
    ...timing,
    sizing: { mode: 'intrinsic', anchorX: 0.5, anchorY: 0.5 },
    transform: {
      x: position[0],
      y: position[1],
      width: 1,
      height: 1,
      rotation,
      ...reflectionOf(storedStyle.scale),
    },
    opacity: alpha,
    hidden: clip.isVisible === false || undefined,
    animation: tracks.clip,
    animations: animations.length > 0 ? animations : undefined,
    text: {
      value,
      style,
      runs,
      animation: tracks.text,
      renderMode: drawsByCharacter(clip, animations) ? 'char' : 'word',
      spacingReveal: spacingRevealOf(clip),
    },
  }
}

function reportUnknownFields(
  { clipId, report }: StoredText,
  fields: readonly string[],
  path: string,
  noun: string,
): void {
  for (const field of fields) {
    report({
      code: 'unknown-text-field',
      path: joinIssuePath(path, field),
      message: `Unrecognized ${noun} field ${field}`,
      details: { clipId, field },
    })
  }
}

/**
 * Only the first component sets the size, without its sign, which `reflectionOf` carries: `[-2,
 * 3]` gives 2. Without a list the scale is 1, but a list whose first entry is not a number falls
 * to the minimum.
 */
function renderScaleOf(scale: unknown): number {
  if (!Array.isArray(scale)) return 1
  return Math.max(MIN_RENDER_SCALE, Math.abs(numberOr(scale[0], 0)))
}

function reflectionOf(scale: unknown): Pick<TextClip['transform'], 'reflectX' | 'reflectY'> {
  const [scaleX, scaleY] = listOf(scale)
  // Spreading `false` adds nothing, so an axis that is not mirrored has no field at all.
  return {
    ...(numberOr(scaleX, 1) < 0 && { reflectX: true }),
    ...(numberOr(scaleY, 1) < 0 && { reflectY: true }),
  }
}

function runsOf(
  stored: StoredText,
  blockStyle: TextStyle,
  length: number,
  options: TextPaintOptions,
): TextRun[] {
  const runs = listOf(stored.clip.styleRuns).map((element, index) => {
    const run = recordOrEmpty(element)
    const path = `${stored.path}.styleRuns[${index}]`
    reportUnknownFields(stored, fieldsOutside(RUN_FIELDS, run), path, 'text run')
    const report = styleReporter(stored.report, `${path}.style`, stored.clipId, 'text run style')
    const style = convertTextPaint(run.style, true, report, options)
    // A missing bound becomes NaN. Comparisons with NaN are false, so such a run does not count as
    // styled below and `normalizeRuns` drops it.
    return { start: Number(run.start), end: Number(run.end), style }
  })
  // Runs may be left over from a longer text.
  const isStyled = runs.some(({ start, end }) => Math.min(length, end) > Math.max(0, start))
  // With `Hello`, a run from 5 to 9 fails the test above, as min(5, 9) is not greater than max(0,
  // 5). The block's style then covers the whole text. Without this, `normalizeRuns` would throw
  // when no run reaches a text that is not empty.
  if (!isStyled) runs.push({ start: 0, end: length, style: runStyleOf(blockStyle) })
  return normalizeRuns(runs, length)
}

function runStyleOf(style: TextStyle): TextRunStyle {
  return validated(TextRunStyle, { ...style, backgrounds: drawnBackgrounds(style) })
}

/** A clip that starts before zero keeps its cut-off beginning as content. */
function timingOf({ startTime, duration, leftTrim, rightTrim }: SavedRecord) {
  if (typeof duration !== 'number') throw new Error('Missing text duration')
  const start = Number(startTime ?? 0)
  const trim = Number(leftTrim ?? 0)
  // With a start of -1, a left trim of 0.5 and a duration of 3 seconds, the visible part would
  // begin at -0.5. The start becomes 0, the content begins at 0.5 + 0.5 = 1, and the end at 2
  // leaves a duration of 2.
  const visibleTicks = secondsToTicks(start + trim)
  const startTicks = Math.max(0, visibleTicks)
  return {
    startTicks,
    durationTicks: secondsToTicks(start + duration - Number(rightTrim ?? 0)) - startTicks,
    contentInTicks: secondsToTicks(trim) + startTicks - visibleTicks,
  }
}

function tweenAnimationsOf({ clip, clipId, path, report }: StoredText): TextAnimation[] {
  const { animations, issues } = convertLegacyTextAnimation(clip.animation)
  issues.forEach(reporterBelow(report, `${path}.animation`, { clipId }))
  // No handler surrounds this, so a tween that fails validation costs the whole clip, unlike a
  // faulty animator.
  return animations.map((animation) => validated(ScheduledTextAnimation, animation))
}

function animatorAnimationsOf({ clip, clipId, path, report }: StoredText): TextAnimation[] {
  return listOf(clip.textAnimators).flatMap((animator, index) => {
    // The handler sits inside the loop, so a faulty animator costs only itself. The index in the
    // report is its place in the stored list, not in the result.
    try {
      return [convertTextAnimator(animator, clip)]
    } catch (error) {
      report({
        code: 'invalid-text-animator',
        path: `${path}.textAnimators[${index}]`,
        message: `${errorMessageOf(error)}; animator omitted`,
        details: { clipId, index },
      })
      return []
    }
  })
}

function phaseAnimationsOf(
  { clip, clipId, path, report }: StoredText,
  durationTicks: number,
): TextAnimation[] {
  const phases = convertAnimationController(
    clip.animationController,
    clip.style,
    reporterBelow(report, `${path}.animationController`, { clipId }),
    clip.propertyAnimator,
    { durationTicks, opacity: Number(recordOrEmpty(clip.style).alpha ?? 1), text: true },
  )
  // The phase is spread first, so that the kind and the split set here win over fields of the same
  // name.
  return phases.map((phase) => ({ ...phase, kind: 'timed', split: { by: 'whole' } }))
}

/**
 * The controller's phases are split by `whole` and the tweens are `scheduled`, so among the
 * animations only an enabled animator by character decides this. Missing grouping counts as
 * `character`.
 */
function drawsByCharacter(clip: SavedRecord, animations: readonly TextAnimation[]): boolean {
  return (
    animations.some(
      ({ kind, disabled, split }) => kind === 'timed' && !disabled && split.by === 'char',
    ) ||
    Boolean(clip.letterSpacingAnimation) ||
    (clip.anchorGrouping ?? 'character') !== 'character'
  )
}

function spacingRevealOf({ letterSpacingAnimation, lineHeightAnimation }: SavedRecord) {
  if (!letterSpacingAnimation && !lineHeightAnimation) return undefined
  const revealOf = (animation: unknown) => {
    const { inAmount, outAmount, base } = recordOrEmpty(animation)
    // When only one of the two animations is stored, the other stays undefined rather than
    // becoming an empty reveal.
    return animation ? { in: inAmount, out: outAmount, base } : undefined
  }
  return {
    letterSpacing: revealOf(letterSpacingAnimation),
    lineHeight: revealOf(lineHeightAnimation),
  }
}
