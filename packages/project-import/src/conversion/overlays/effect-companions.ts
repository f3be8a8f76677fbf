/*
 * Decides whether a clip that draws an effect's overlay agrees with what the owner describes, and
 * if so records it as one of the overlay's repeats. Ownership, media, playback and look are
 * compared in turn, and the first disagreement is returned as text. Claimed spans gather in
 * `windows` by overlay key, so `checkWindowCoverage` has to run after the last claim.
 */
import { overlayKeyOf } from '../../effects/index.ts'
import {
  customDataValue,
  isRecord,
  listOf,
  lowerCaseOr,
  numberOr,
  recordOrEmpty,
  type SavedRecord,
} from '../../saved-values.ts'
import type { ConversionState } from '../conversion-state.ts'
import { hasFlag, type PlacedClip, type SavedSpan } from '../saved-rows.ts'
import { type AuthoredOverlay, authoredOverlaysOf } from './authored-overlays.ts'
import { coverageOf, frameRoomOf, playsNaturalDuration, strictSpanOf } from './companion-timing.ts'

/** By overlay key: the window of an effect and the spans of the clips found for it. */
export type EffectOverlayWindows = Map<
  string,
  { ownerId: string; window: SavedSpan; tiles: SavedSpan[] }
>

/** Makes a companion a repeat of its effect's overlay, or tells why the two disagree. */
export function claimEffectCompanion(
  state: ConversionState,
  { id, clip }: PlacedClip,
  windows: EffectOverlayWindows,
): string | undefined {
  const owner = state.clipsById.get(customDataValue(clip, 'effectOverlayOwnerClipId'))
  const url = customDataValue(clip, 'effectOverlayUrl')
  const mediaId = clip.mediaDataId
  if (!owner || typeof url !== 'string' || typeof mediaId !== 'string') {
    return 'Orphan or contradictory effect overlay ownership'
  }
  const key = overlayKeyOf(owner.id, url)
  // All repeats of one overlay have to use the same media. Where none is stored yet for the key,
  // the clip is compared with itself and passes.
  if (clip.type !== 'video' || (state.effectOverlayMedia.get(key) ?? mediaId) !== mediaId) {
    return 'Contradictory effect overlay media'
  }
  const overlay = authoredOverlaysOf(owner.clip).get(url)
  if (!overlay) return 'Effect overlay URL is not owned by an authored effect'
  const refusal =
    playbackRefusalOf(clip, owner.clip, overlay, state.fps) ??
    lookRefusalOf(state, clip, owner.clip)
  if (refusal) return refusal

  const found = windows.get(key) ?? { ownerId: owner.id, window: overlay.window, tiles: [] }
  // Nothing has been recorded up to this point, so a refused clip leaves neither a span nor a
  // claimed id behind.
  if (found.window.from !== overlay.window.from || found.window.to !== overlay.window.to) {
    return 'Ambiguous effect overlay window ownership'
  }
  found.tiles.push(strictSpanOf(clip))
  windows.set(key, found)
  state.effectOverlayMedia.set(key, mediaId)
  state.usedMediaIds.add(mediaId)
  state.claimedCompanionIds.add(id)
  return undefined
}

function playbackRefusalOf(
  clip: SavedRecord,
  owner: SavedRecord,
  { blend, fit, window }: AuthoredOverlay,
  fps: number,
): string | undefined {
  // An owner without a fit of its own falls back to that of the overlay and so agrees with it.
  const ownerFit = lowerCaseOr(customDataValue(owner, 'effectOverlayFit'), fit)
  if (lowerCaseOr(clip.blendMode, 'normal') !== blend || ownerFit !== fit) {
    return 'Contradictory effect overlay blend or fit'
  }
  const { from, to } = strictSpanOf(clip)
  const room = frameRoomOf(fps)
  // At 25 frames a second the room is about 0.04 s, so a clip from 1.97 to 5.03 still lies in a
  // window from 2 to 5. A missing start or duration is NaN, which fails these comparisons.
  const liesInWindow = from >= window.from - room && to <= window.to + room && to > from
  if (
    !liesInWindow ||
    (clip.leftTrim ?? 0) !== 0 ||
    (fit === 'loop' && (clip.playbackSpeed ?? 1) !== 1)
  ) {
    return 'Contradictory effect overlay timing'
  }
  // A stretched overlay may play at another speed, but has to use up its source: 4 s of source at
  // speed 2 must last 2 s, give or take a frame.
  if (fit === 'stretch' && !playsNaturalDuration(clip, 'effectOverlayNaturalDuration', fps)) {
    return 'Contradictory stretched overlay source duration'
  }
  // Volume 0 or `muted` is enough to count as silent; a clip that saves neither is refused.
  return clip.volume !== 0 && clip.muted !== true
    ? 'Owned effect overlay has audible source audio'
    : undefined
}

function lookRefusalOf(
  state: ConversionState,
  clip: SavedRecord,
  owner: SavedRecord,
): string | undefined {
  const { style } = clip
  if (!isRecord(style)) return undefined
  if ((style.alpha ?? 1) !== 1 || clip.isVisible === false) {
    return 'Owned effect overlay has independently authored visibility'
  }
  const container = customDataValue(clip, 'effectOverlayContainer')
  if (!isRecord(container)) return undefined

  const { width, height } = state.display
  // An effect clip covers the whole display, while the overlay of any other owner has to fit that
  // owner's box.
  const expected =
    owner.type === 'EffectClip'
      ? { x: 0, y: 0, width, height, rotation: 0 }
      : boxOf(recordOrEmpty(owner.style))
  const box = boxOf(style)
  // The saved container and the clip's own box are each held against the expected one. The clip is
  // compared by centre and size, with one unit of room. A missing number becomes NaN and fails its
  // comparison, so incomplete geometry is refused.
  const isFitted =
    (['x', 'y', 'width', 'height'] as const).every(
      (field) => Math.abs(numberOr(container[field], NaN) - expected[field]) <= 1,
    ) &&
    [
      box.x + box.width / 2 - (expected.x + expected.width / 2),
      box.y + box.height / 2 - (expected.y + expected.height / 2),
      box.width - expected.width,
      box.height - expected.height,
    ].every((distance) => Math.abs(distance) <= 1) &&
    Math.abs(box.rotation - expected.rotation) <= 1e-6 &&
    !hasFlag(clip, 'effectOverlayNeedsFit')
  return isFitted ? undefined : 'Contradictory effect overlay cover-fit container'
}

/** `x` and `y` are the top left corner; a missing value gives a box that matches none. */
function boxOf(style: SavedRecord) {
  const at = (vector: unknown, index: number) => numberOr(listOf(vector)[index], NaN)
  // The saved position is the centre, and the scale applies to the size first: a width of 200 at
  // scale 0.5 is 100, so a centre at 500 gives an `x` of 450.
  const width = numberOr(style.width, NaN) * at(style.scale, 0)
  const height = numberOr(style.height, NaN) * at(style.scale, 1)
  const [x, y] = [at(style.position, 0) - width / 2, at(style.position, 1) - height / 2]
  return { x, y, width, height, rotation: numberOr(style.rotation, 0) }
}

export function checkWindowCoverage(
  { fps, report }: ConversionState,
  windows: EffectOverlayWindows,
): void {
  // Entries exist only for overlays with at least one claimed clip, so an effect without any gets
  // no note here. Spans of [0, 2] and [2, 4] in a window of [0, 5] are seamless but stop short of
  // the end, which gives the second note alone.
  for (const [key, { ownerId, window, tiles }] of windows) {
    const note = (message: string) =>
      report({
        code: 'effect-overlay-ownership-invalid',
        path: `overlay:${key}`,
        message,
        details: { ownerId },
      })
    const { isSeamless, reachesEnd } = coverageOf(window, tiles, fps)
    if (!isSeamless) note('Owned effect repeats overlap or leave an uncovered gap')
    if (!reachesEnd) note('Owned effect repeats do not cover the authored window')
  }
}
