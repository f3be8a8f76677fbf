/*
 * Decides whether a clip laid over a transition really belongs to it, and if so turns it into that
 * transition's overlay. A claim first checks the links, the timing and the URL, then goes on to
 * the Lottie or the video branch. A returned string is the reason for a refusal, and undefined
 * means that the clip was claimed. Claims fill `transitionOverlays` under the transition's id,
 * which the row transitions read, so claiming has to come first. The metadata check only reports
 * and claims nothing.
 */
import { reporterBelow } from '../../issues/index.ts'
import {
  customDataValue,
  isRecord,
  lowerCaseOr,
  numberOr,
  ownValue,
  recordOrEmpty,
  type SavedRecord,
  toTicks,
} from '../../saved-values.ts'
import { isBlendMode } from '../clips/clip-source.ts'
import type { ConversionState } from '../conversion-state.ts'
import { inlineAnimationOf, lottieAssetIdOf, readLottieOverrides } from '../saved-lottie.ts'
import { lottieScopePalette, readPalette } from '../saved-palettes.ts'
import { isLottieClip, type PlacedClip, type SavedSpan } from '../saved-rows.ts'
import { isWithinFrame, playsNaturalDuration, strictSpanOf } from './companion-timing.ts'

/** By their id. */
export type SavedTransitions = ReadonlyMap<unknown, SavedRecord>

/**
 * A clip that has passed the shared checks, together with what they looked up, so that the
 * branches need not look it up again.
 */
type Companion = PlacedClip & { transitionId: unknown; instance: SavedRecord; window: SavedSpan }

function transitionInstancesOf({ document }: ConversionState): SavedRecord {
  return recordOrEmpty(customDataValue(document, 'transitionInstances'))
}

/** What the project's custom data says about one transition. */
export function transitionInstanceOf(
  state: ConversionState,
  transitionId: unknown,
): SavedRecord | undefined {
  const instance =
    typeof transitionId === 'string' && ownValue(transitionInstancesOf(state), transitionId)
  // An id that is not a string leaves `instance` false, which ends up as undefined here like any
  // other value that is not a record.
  return isRecord(instance) ? instance : undefined
}

export function checkTransitionMetadata(
  state: ConversionState,
  transitions: SavedTransitions,
): void {
  for (const [transitionId, instance] of Object.entries(transitionInstancesOf(state))) {
    const note = (message: string, details?: SavedRecord) =>
      state.report({
        code: 'transition-metadata-orphan',
        path: `customData.transitionInstances.${transitionId}`,
        message,
        details: { transitionId, ...details },
      })
    // Both notes can be issued for one entry: its transition may be gone and its overlay clip too.
    if (!transitions.has(transitionId)) note('Orphan transition instance metadata')
    const overlayClipId = ownValue(instance, 'overlayClipId')
    if (overlayClipId && !state.clipsById.has(overlayClipId)) {
      note('Missing owned transition overlay', { overlayClipId })
    }
  }
}

/** Makes a companion the overlay of its transition, or tells why the two disagree. */
export function claimTransitionCompanion(
  state: ConversionState,
  placed: PlacedClip,
  transitions: SavedTransitions,
): string | undefined {
  const { id, clip } = placed
  const transitionId = customDataValue(clip, 'transitionInstanceId')
  const instance = transitionInstanceOf(state, transitionId)
  const transition = transitions.get(transitionId)
  // The link must hold from both sides: the clip names the transition, and the instance names the
  // clip. As an instance holds one clip id, a clip with another id that names the same transition
  // is refused.
  if (instance?.overlayClipId !== id || !transition) return 'Orphan transition overlay ownership'

  const window = windowOf(state, transition)
  const { from, to } = strictSpanOf(clip)
  // Each end may be off by a frame on its own. For a window from 1.8 to 2.2 s at 30 fps, a start
  // at 1.79 fits and one at 1.7 does not.
  const fits =
    isWithinFrame(from, window.from, state.fps) && isWithinFrame(to, window.to, state.fps)
  // A missing left trim counts as zero.
  if (!fits || (clip.leftTrim ?? 0) !== 0) return 'Contradictory owned transition overlay timing'
  // An instance without a URL makes no claim about it, so there is nothing to contradict.
  if (
    instance.overlayUrl &&
    instance.overlayUrl !== customDataValue(clip, 'transitionOverlayUrl')
  ) {
    return 'Contradictory transition overlay URL ownership'
  }
  const companion = { ...placed, transitionId, instance, window }
  return isLottieClip(clip) ? claimLottie(state, companion) : claimVideo(state, companion)
}

/**
 * A gap between the clips lies inside the window: with `a` ending at 2 s, `b` starting at 2.4 s
 * and 0.2 s on each side, it runs from 1.8 to 2.6 s. A missing duration gives NaN, so that it
 * cannot pass for a duration of zero.
 */
function windowOf({ clipsById }: ConversionState, transition: SavedRecord): SavedSpan {
  const spanOf = (clipId: unknown) => strictSpanOf(clipsById.get(clipId)?.clip ?? {})
  return {
    from: spanOf(transition.startClipId).to - numberOr(transition.inDuration, NaN),
    to: spanOf(transition.endClipId).from + numberOr(transition.outDuration, NaN),
  }
}

function claimLottie(
  state: ConversionState,
  { id, clip, transitionId, instance }: Companion,
): undefined {
  const { report } = state
  const path = `clip:${id}`
  // Read even when the scope's palette wins below, so its errors are reported in either case.
  const ownPalette = readPalette(instance.palette, path, report)
  const animation = inlineAnimationOf(clip)
  // Missing animation data is reported but does not refuse the claim; the overlay is then stored
  // without overrides.
  if (animation === undefined) {
    const message = 'Owned Lottie overlay requires hydrated animation JSON'
    report({ code: 'lottie-json-unavailable', path, message })
  }
  const scope = lottieScopePalette(state, id, path)
  const overrides =
    animation === undefined
      ? []
      : readLottieOverrides(animation, clip, scope, reporterBelow(report, path))
  // The palette of the scope takes precedence over the one saved with the transition.
  const palette = scope.palette ?? ownPalette
  const assetId = lottieAssetIdOf(id)
  state.transitionOverlays.set(transitionId, {
    kind: 'lottie',
    assetId,
    ...(palette && { palette }),
    ...(overrides.length > 0 && { overrides }),
  })
  state.usedMediaIds.add(assetId)
  state.claimedCompanionIds.add(id)
}

function claimVideo(
  state: ConversionState,
  { id, clip, transitionId, instance, window }: Companion,
): string | undefined {
  const { type, mediaDataId, blendMode } = clip
  if (type !== 'video' || typeof mediaDataId !== 'string')
    return 'Unsupported transition overlay source'
  const ownBlend = lowerCaseOr(blendMode, 'normal')
  // An instance without a blend mode takes over the clip's, so the two can differ only when both
  // say something or the clip falls back to `normal`.
  const blend = lowerCaseOr(instance.overlayBlendMode, ownBlend)
  if (!isBlendMode(blend)) return 'Unknown transition overlay blend'
  if (blend !== ownBlend) return 'Contradictory transition overlay blend'
  if (!playsNaturalDuration(clip, 'transitionOverlayNaturalDuration', state.fps)) {
    return 'Contradictory transition overlay stretch'
  }
  // The state is written only after the last check, so a refused video leaves nothing behind. The
  // start is kept by clip id, the overlay by transition id.
  state.transitionOverlayStarts.set(id, toTicks(window.from, true))
  state.transitionOverlays.set(transitionId, { kind: 'video', assetId: mediaDataId, blend })
  state.usedMediaIds.add(mediaDataId)
  state.claimedCompanionIds.add(id)
  return undefined
}
