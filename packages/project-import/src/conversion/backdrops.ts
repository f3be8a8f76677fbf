/*
 * Reads the saved scene backgrounds of the project and of its clips into `state.backdrops`, keyed
 * by owner. Colors and gradients become paint, images become media, and a motion background takes
 * its picture from a companion Lottie clip. Along the way it marks used media, requests assets for
 * plain addresses and suppresses the clips that stood in for a background. A failure costs only
 * that owner its backdrop and is reported.
 */
import type { Paint, TimelineBackdrop } from '@kavrix/editor-document'
import { normalizeTextColor } from '@kavrix/engine/catalogue'

import { errorMessageOf, reporterBelow } from '../issues/index.ts'
import { PROJECT_OWNER_ID } from '../palette/index.ts'
import {
  customDataValue,
  expectSavedNumber,
  expectSavedRecord,
  ImportReadError,
  type SavedRecord,
  toTicks,
} from '../saved-values.ts'
import { type ConversionState, libraryEntriesOf } from './conversion-state.ts'
import { inlineAnimationOf, lottieAssetIdOf, readLottieOverrides } from './saved-lottie.ts'
import { lottieScopePalette, readPalette } from './saved-palettes.ts'
import type { PlacedClip } from './saved-rows.ts'

type Owner = { ownerId: string; path: string; saved: unknown }

/**
 * Lookups built once and shared by all owners; `assetIdsByUrl` fills up as backdrops are read, so
 * that one address is requested once.
 */
type Sources = {
  libraryIds: ReadonlySet<unknown>
  assetIdsByUrl: Map<string, string>
  motionCompanions: ReadonlyMap<unknown, PlacedClip[]>
}

/** Reads the backdrops of the project and its clips, and suppresses the clips that drew them. */
export function readSceneBackdrops(state: ConversionState): void {
  const sources: Sources = {
    libraryIds: new Set(libraryEntriesOf(state, 'media').map(({ id }) => id)),
    assetIdsByUrl: new Map(),
    motionCompanions: Map.groupBy(state.allClips, ({ clip }) =>
      customDataValue(clip, 'motionBackgroundOwnerId'),
    ),
  }
  for (const owner of backdropOwnersOf(state)) {
    const { ownerId, path } = owner
    try {
      const backdrop = readBackdrop(state, owner, sources)
      if (backdrop) state.backdrops.set(ownerId, backdrop)
    } catch (error) {
      const message = `${errorMessageOf(error)}; backdrop omitted`
      state.report({ code: 'invalid-scene-background', path, message, details: { ownerId } })
    }
  }
  // This needs the finished map of backdrops. A clip that drew a background is hidden only if its
  // owner got a converted one; otherwise it stays, and the scene keeps what it showed.
  for (const { id, clip } of state.allClips) {
    const ownerId = customDataValue(clip, 'sceneBackgroundOwnerId')
    if (typeof ownerId === 'string' && state.backdrops.has(ownerId)) state.suppressedClipIds.add(id)
  }
}

function backdropOwnersOf({ document, allClips }: ConversionState): Owner[] {
  const project = {
    ownerId: PROJECT_OWNER_ID,
    path: 'customData.sceneBackgroundProject',
    saved: customDataValue(document, 'sceneBackgroundProject'),
  }
  const clips = allClips.map(({ id, clip }) => ({
    ownerId: id,
    path: `clips.${id}.customData.sceneBackground`,
    saved: customDataValue(clip, 'sceneBackground'),
  }))
  // The project comes first, so when it shares an address with a clip, the asset takes its id from
  // the project.
  return [project, ...clips].filter(({ saved }) => saved !== undefined && saved !== null)
}

function readBackdrop(
  state: ConversionState,
  owner: Owner,
  sources: Sources,
): TimelineBackdrop | undefined {
  const saved = expectSavedRecord(owner.saved, 'scene background')
  const { kind, color, stops, mediaId, url } = saved
  if (kind === 'color' && typeof color === 'string') {
    return { kind: 'paint', paint: normalizeTextColor(color) }
  }
  if (kind === 'gradient' && Array.isArray(stops)) {
    return { kind: 'paint', paint: readGradient(saved.angle, stops) }
  }
  // An id that the library does not hold falls through to the address, if one was saved.
  if (kind === 'image' && typeof mediaId === 'string' && sources.libraryIds.has(mediaId)) {
    state.usedMediaIds.add(mediaId)
    return { kind: 'media', assetId: mediaId }
  }
  if (kind === 'image' && typeof url === 'string') {
    return { kind: 'media', assetId: requestBackdropMedia(state, owner, url, sources) }
  }
  if (kind === 'motion') {
    const companion = claimMotionCompanion(state, owner, sources)
    return companion && readMotionBackdrop(state, owner.path, saved, companion)
  }
  // Known kinds end up here too when their data does not fit, such as a color that is not text.
  state.report({
    code: 'unsupported-scene-background',
    path: owner.path,
    message: `Scene background ${String(kind)} conversion is not available`,
    details: { kind },
  })
  return undefined
}

function readGradient(angle: unknown, stops: readonly unknown[]): Paint {
  return {
    gradient: 'linear',
    angle: expectSavedNumber(angle, 'gradient angle'),
    stops: stops.map((stop) => {
      const { color, offset } = expectSavedRecord(stop, 'gradient stop')
      if (typeof color !== 'string') throw new ImportReadError('Invalid gradient color')
      return {
        offset: expectSavedNumber(offset, 'gradient offset'),
        color: normalizeTextColor(color),
      }
    }),
  }
}

function requestBackdropMedia(
  { assetRequests }: ConversionState,
  { ownerId }: Owner,
  url: string,
  { assetIdsByUrl }: Sources,
): string {
  const known = assetIdsByUrl.get(url)
  if (known !== undefined) return known
  // Just the path is tested, so a query after `.webm` does not matter. An address that cannot be
  // parsed throws here, before anything is registered, and the owner's backdrop is omitted.
  const kind = new URL(url).pathname.toLowerCase().endsWith('.webm') ? 'video' : 'image'
  // Named after the first owner that uses the address; later owners get this same id from the map.
  const id = `backdrop:${ownerId}`
  assetIdsByUrl.set(url, id)
  assetRequests.push({ id, kind, source: { type: 'url', url } })
  return id
}

/**
 * Finds the one clip that carries the animation of a motion background. With none or several there
 * is no telling which to use, so it reports the count and suppresses nothing.
 */
function claimMotionCompanion(
  { report, suppressedClipIds }: ConversionState,
  { ownerId, path }: Owner,
  { motionCompanions }: Sources,
): PlacedClip | undefined {
  const refuse = (message: string, details: SavedRecord) => {
    report({
      code: 'motion-backdrop-companion-invalid',
      path,
      message,
      details: { ownerId, ...details },
    })
    return undefined
  }
  const companions = motionCompanions.get(ownerId) ?? []
  if (companions.length !== 1) {
    const message = `Motion backdrop requires one saved companion, found ${companions.length}`
    return refuse(message, { companions: companions.length })
  }
  const companion = companions[0]!
  // Suppressed before its type is checked, so a sole companion of another type is hidden as well,
  // although it yields no backdrop.
  suppressedClipIds.add(companion.id)
  const { type } = companion.clip
  return type === 'CustomLottieClip'
    ? companion
    : refuse('Motion backdrop companion must be a Lottie clip', { companionId: companion.id, type })
}

function readMotionBackdrop(
  state: ConversionState,
  path: string,
  saved: SavedRecord,
  { id, clip }: PlacedClip,
): TimelineBackdrop | undefined {
  const { report } = state
  const animation = inlineAnimationOf(clip)
  if (animation === undefined) {
    const message = 'Motion backdrop requires hydrated Lottie data'
    report({ code: 'lottie-json-unavailable', path, message })
    return undefined
  }
  const scope = lottieScopePalette(state, id, path)
  const overrides = readLottieOverrides(animation, clip, scope, reporterBelow(report, path))
  // The palette saved on the background comes before the one kept on the companion clip.
  const savedPalette = saved.palette ?? customDataValue(clip, 'motionBackgroundPalette')
  const ownPalette = readPalette(savedPalette, `${path}.palette`, report)
  // The palette of the Lottie scope wins over both saved ones. The saved one is read first
  // regardless, so problems in it are reported even when it is not used.
  const palette = scope.palette ?? ownPalette
  const speed = expectSavedNumber(clip.playbackSpeed ?? 1, 'motion speed')
  const contentInTicks = toTicks(expectSavedNumber(clip.leftTrim ?? 0, 'motion trim'), true)
  const assetId = lottieAssetIdOf(id)
  // Marked after the speed, trim and palette are read, so that a throw from one of them leaves the
  // asset unmarked.
  state.usedMediaIds.add(assetId)
  return { kind: 'lottie', assetId, overrides, ...(palette && { palette }), speed, contentInTicks }
}
