/*
 * Reads the effects of one clip, each with the stretch of the clip's content during which it
 * applies. Settings and offsets of an effect lie apart from it in the clip's custom data, keyed by
 * effect id, and are joined to it here. Contradictions between the two places, or about which clip
 * owns an effect, are reported and the effect is converted all the same. Strokes are left out, as
 * they become the clip's outline.
 */
import { deepEqual, type EffectWindow, secondsToTicks, type Tick } from '@kavrix/editor-document'

import type { ReportIssue } from '../issues/index.ts'
import {
  customDataValue,
  isFilledText,
  isRecord,
  listOf,
  numberOr,
  ownValue,
  recordOrEmpty,
  recordsOf,
  type SavedRecord,
} from '../saved-values.ts'
import { STROKE_EFFECT_ID } from './clip-stroke.ts'
import { convertSceneEffect, type OverlayAssets } from './scene-effect.ts'
import { savedUniformsOf } from './uniforms.ts'

export function readSceneClipEffects(
  clip: SavedRecord,
  contentInTicks: Tick,
  spanTicks: Tick,
  path: string,
  report: ReportIssue,
  overlayAssets: OverlayAssets,
): EffectWindow[] {
  const metadataById = recordOrEmpty(customDataValue(clip, 'sceneClipEffects'))
  reportOrphanMetadata(clip, metadataById, path, report)
  const speed = numberOr(clip.playbackSpeed, 1)
  // Offsets are saved in seconds of the timeline, so speed turns them into content time. At speed
  // 2 an offset of 1 s becomes 2 s, and one of 9 s becomes 18 s, cut to the span. Negative offsets
  // become 0, and anything but a number gives `absent`.
  const offsetTicks = (seconds: unknown, absent: Tick) =>
    typeof seconds === 'number'
      ? Math.min(spanTicks, Math.max(0, secondsToTicks(seconds * speed)))
      : absent

  return listOf(clip.effects).flatMap((saved, index) => {
    if (!isRecord(saved)) return []
    const effectPath = `${path}.effects[${index}]`
    // Comes before the stroke check, so the owner of a stroke is checked too.
    reportForeignOwner(clip, saved, effectPath, report)
    if (saved.effectId === STROKE_EFFECT_ID) return []
    const metadata = recordOrEmpty(ownValue(metadataById, saved.id))
    const effect = convertSceneEffect(
      saved,
      metadata,
      clip,
      speed,
      effectPath,
      report,
      overlayAssets,
    )
    if (!effect) return []
    const from = offsetTicks(metadata.startOffset, 0)
    // An end before the start gives an empty window at the start, never a negative one.
    const to = Math.max(from, offsetTicks(metadata.endOffset, spanTicks))
    // Windows count from the start of the content, not of the visible part, hence the shift by
    // `contentInTicks`.
    return [{ effect, fromTicks: contentInTicks + from, toTicks: contentInTicks + to }]
  })
}

function reportOrphanMetadata(
  clip: SavedRecord,
  metadataById: SavedRecord,
  path: string,
  report: ReportIssue,
): void {
  const effectIds = new Set(recordsOf(clip.effects).map(({ id }) => id))
  for (const effectId of Object.keys(metadataById)) {
    if (effectIds.has(effectId)) continue
    report({
      code: 'orphan-effect-metadata',
      path: `${path}.customData.sceneClipEffects`,
      message: `Orphan scene effect metadata ${effectId}`,
      details: { clipId: clip.id, effectId },
    })
  }
}

function reportForeignOwner(
  clip: SavedRecord,
  { clipId }: SavedRecord,
  path: string,
  report: ReportIssue,
): void {
  // An effect that names no clip is taken to belong to the one it is saved in.
  if (clipId === undefined || clipId === clip.id) return
  const details = { clipId: clip.id, effectOwnerId: clipId }
  // Both branches only report; they differ in the code, which tells a known leftover of copying
  // from a real contradiction.
  if (isClonedLayoutBackground(clip)) {
    const message =
      'SDK cloned layout background retains stale effect.clipId; attached pass is rendered without owner-ID normalization'
    report({ code: 'sdk-clone-stale-background-effect-owner', path, message, details })
  } else {
    const message = 'Contradictory effect clip ownership'
    report({ code: 'effect-owner-mismatch', path, message, details })
  }
}

/** Copying a blurred fill left both of its blur passes naming the clip they were copied from. */
function isClonedLayoutBackground(clip: SavedRecord): boolean {
  const link = recordOrEmpty(customDataValue(clip, 'layoutLink'))
  const effects = listOf(clip.effects)
  const [across, down] = effects
  // Every condition must hold, or the owner counts as an ordinary mismatch. The two passes need
  // different ids but the same foreign owner, and must come in order: across first, then down.
  return (
    clip.type === 'video' &&
    link.cellId === '_bg' &&
    link.isMain === false &&
    isFilledText(link.groupId) &&
    effects.length === 2 &&
    isStandardBlurPass(across, [1, 0]) &&
    isStandardBlurPass(down, [0, 1]) &&
    across.id !== down.id &&
    isFilledText(across.clipId) &&
    across.clipId === down.clipId
  )
}

/**
 * One field beyond these, and the pass no longer counts as standard.
 */
const BLUR_PASS_FIELDS = new Set(['id', 'clipId', 'effectId', 'provider', 'properties'])

/**
 * The uniforms are compared as a whole, so an additional one fails as surely as another radius or
 * direction.
 */
function isStandardBlurPass(effect: unknown, direction: number[]): effect is SavedRecord {
  return (
    isRecord(effect) &&
    effect.effectId === 'background_blur' &&
    effect.provider === '' &&
    isFilledText(effect.id) &&
    Object.keys(effect).every((field) => BLUR_PASS_FIELDS.has(field)) &&
    deepEqual(Object.fromEntries(savedUniformsOf(effect)), {
      uBlurRadius: 30,
      uDirection: direction,
    })
  )
}
