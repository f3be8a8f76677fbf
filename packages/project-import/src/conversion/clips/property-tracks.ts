/*
 * Converts the saved keyframe tracks of a clip into native animation tracks. Each saved track is
 * split into tracks of single numbers, each of these is matched to a native target with a scale
 * and offset, and its keyframes are then converted within the limits of that target. The scales
 * come from the clip's geometry, which therefore has to be read first. Errors are caught and noted
 * track by track, so the remaining tracks still convert.
 */
import { type KeyframeTrack, readSavedKeyframes, type VideoClip } from '@kavrix/editor-document'

import { errorMessageOf } from '../../issues/index.ts'
import {
  expectSavedRecord,
  ImportReadError,
  listOf,
  ownValue,
  type SavedRecord,
} from '../../saved-values.ts'
import { isLottieClip } from '../saved-rows.ts'
import type { ClipSource } from './clip-source.ts'
import { type ClipGeometry, settled } from './geometry.ts'

export type ClipTracks = NonNullable<VideoClip['animation']>
type TrackName = keyof ClipTracks

/** The native value is the saved one times `scale`, plus `offset`. */
type Mapping = { target: TrackName; scale?: number; offset?: number }

/**
 * Holds one number per keyframe; a saved vector track is split into several of these.
 */
type ScalarTrack = { property: unknown; keyframes: readonly unknown[] }

/**
 * The order of the names is the order of the numbers in a saved vector, and their count is the
 * length that each keyframe must have.
 */
const VECTOR_COMPONENTS = new Map<unknown, readonly string[]>([
  ['zoom', ['zoomX', 'zoomY']],
  ['cropOffset', ['cropOffsetX', 'cropOffsetY']],
  ['crop', ['cropLeft', 'cropTop', 'cropRight', 'cropBottom']],
  ['cornerRadius', ['cornerRadiusTL', 'cornerRadiusTR', 'cornerRadiusBR', 'cornerRadiusBL']],
])

/** A crop of the whole source would leave nothing to draw. */
const LARGEST_CROP = 1 - 1e-6

function mappingsOf({ style: { width, height }, reading }: ClipGeometry): Map<unknown, Mapping> {
  const { sourceWidth, sourceHeight, shortSide, cropPixels } = reading
  // A box without area would cause a division by zero. The scale of 0 keeps radii of 0 at 0, and
  // usableMappingOf turns away tracks with any other radius.
  const perShortSide = shortSide > 0 ? 1 / shortSide : 0
  // Lengths become fractions, and scales become sizes. On a source 200 wide, a cropLeft of 50
  // gives 0.25. On a box 100 wide, a cropOffsetX of 25 gives 25 / 100 + 0.5 = 0.75, and a scaleX
  // of 1.5 gives a width of 150. For centerX the crop in pixels is taken off first: 120 with a
  // crop of 20 on a box 200 wide gives (120 - 20) / 200 = 0.5.
  return new Map<unknown, Mapping>([
    ['cropLeft', { target: 'crop.left', scale: 1 / sourceWidth }],
    ['cropRight', { target: 'crop.right', scale: 1 / sourceWidth }],
    ['cropTop', { target: 'crop.top', scale: 1 / sourceHeight }],
    ['cropBottom', { target: 'crop.bottom', scale: 1 / sourceHeight }],
    ['zoomX', { target: 'zoom.factor' }],
    ['cropOffsetX', { target: 'zoom.centerX', scale: 1 / width, offset: 0.5 }],
    ['cropOffsetY', { target: 'zoom.centerY', scale: 1 / height, offset: 0.5 }],
    ['cornerRadiusTL', { target: 'cornerRadius.tl', scale: perShortSide }],
    ['cornerRadiusTR', { target: 'cornerRadius.tr', scale: perShortSide }],
    ['cornerRadiusBR', { target: 'cornerRadius.br', scale: perShortSide }],
    ['cornerRadiusBL', { target: 'cornerRadius.bl', scale: perShortSide }],
    ['centerX', { target: 'zoom.centerX', scale: 1 / width, offset: -cropPixels[0] / width }],
    ['centerY', { target: 'zoom.centerY', scale: 1 / height, offset: -cropPixels[1] / height }],
    ['positionX', { target: 'transform.x' }],
    ['positionY', { target: 'transform.y' }],
    ['scaleX', { target: 'transform.width', scale: width }],
    ['scaleY', { target: 'transform.height', scale: height }],
    ['rotation', { target: 'transform.rotation' }],
    ['alpha', { target: 'opacity' }],
  ])
}

/** A saved track that cannot be read costs only itself. */
export function readPropertyTracks(
  source: ClipSource,
  geometry: ClipGeometry,
  speed: number,
): ClipTracks {
  const tracks: ClipTracks = {}
  const savedTracks = savedTracksOf(source)
  if (savedTracks.length === 0) return tracks
  const mappings = mappingsOf(geometry)

  for (const [index, saved] of savedTracks.entries()) {
    const suffix = `.propertyAnimator.tracks[${index}]`
    const note: TrackNote = (code, message, details) => source.note(code, suffix, message, details)
    // Guards are nested below: the outer one catches a track that cannot be split, the inner one a
    // single component, so a bad cropLeft does not take cropTop with it.
    const guarded = (property: unknown, read: () => void) => {
      try {
        read()
      } catch (error) {
        const message = `${errorMessageOf(error)}; track omitted, other clip properties retained`
        note('invalid-keyframe-track', message, { property })
      }
    }
    guarded(ownValue(saved, 'property'), () => {
      for (const track of scalarTracksOf(saved, note)) {
        const mapping = usableMappingOf(track, mappings, source.clip, geometry, note)
        if (!mapping) continue
        // Two saved names can share a target, as cropOffsetX and centerX do. The later track that
        // converts then replaces the earlier one.
        guarded(
          track.property,
          () => (tracks[mapping.target] = convertTrack(track, mapping, speed)),
        )
      }
    })
  }
  return tracks
}

type TrackNote = (
  code: Parameters<ClipSource['note']>[0],
  message: string,
  details?: SavedRecord,
) => void

function savedTracksOf({ clip, note }: ClipSource): readonly unknown[] {
  // A clip without an animator is passed over silently, while an animator whose tracks are no list
  // gets a note.
  if (clip.propertyAnimator === undefined) return []
  const tracks = ownValue(clip.propertyAnimator, 'tracks')
  if (Array.isArray(tracks)) return tracks
  const message = 'Invalid saved property animation; other clip properties retained'
  note('invalid-keyframe-track', '.propertyAnimator', message)
  return []
}

function scalarTracksOf(saved: unknown, note: TrackNote): ScalarTrack[] {
  const { property, keyframes } = expectSavedRecord(saved, 'property track')
  if (!Array.isArray(keyframes)) throw new ImportReadError('Invalid saved keyframes')
  // A track without keyframes is dropped without a note, even when its property is unknown.
  if (keyframes.length === 0) return []
  const components = VECTOR_COMPONENTS.get(property)
  // Any name that is not a vector goes on unchanged, known or not; usableMappingOf decides about
  // it later.
  if (!components) return [{ property, keyframes }]

  const keys = keyframes.map((keyframe) => {
    const key = expectSavedRecord(keyframe, 'vector keyframe')
    const vector = listOf(key.value)
    // One keyframe of the wrong length drops the whole vector track, since a short vector would
    // give some component an undefined value.
    if (vector.length !== components.length)
      throw new ImportReadError('Invalid geometry vector keyframe')
    return { key, vector }
  })
  if (property === 'zoom' && keys.some(({ vector: [x, y] }) => x !== y)) {
    const message =
      'Zoom keyframes magnify the axes differently; native keeps the horizontal factor'
    note('anisotropic-zoom', message)
  }
  // The index is taken after the filter, and it still fits the vector because zoomY is the last
  // name of its list. Dropping a name from the middle would shift the values after it. The other
  // fields of a keyframe are copied to each component.
  return components
    .filter((component) => component !== 'zoomY')
    .map((component, index) => ({
      property: component,
      keyframes: keys.map(({ key, vector }) => ({ ...key, value: vector[index] })),
    }))
}

function usableMappingOf(
  { property, keyframes }: ScalarTrack,
  mappings: ReadonlyMap<unknown, Mapping>,
  clip: SavedRecord,
  { reading }: ClipGeometry,
  note: TrackNote,
): Mapping | undefined {
  const name = String(property)
  const mapping = mappings.get(property)
  const isAllZero = () => keyframes.every((key) => ownValue(key, 'value') === 0)
  // zoomY has no entry in the mappings, so it has to be caught before the check for unknown names
  // to get its own note.
  if (name === 'zoomY') {
    const message =
      'A separate vertical zoom track is not representable; native keeps the horizontal factor'
    note('anisotropic-zoom', message)
  } else if (!mapping) {
    // The sliders of an effect are read with that effect.
    if (name.startsWith('sceneEffect:')) return undefined
    note('unknown-keyframe-property', `Animation of ${name} is not supported yet`, { property })
  } else if (
    mapping.target.startsWith('cornerRadius.') &&
    reading.shortSide === 0 &&
    !isAllZero()
  ) {
    const message =
      'Corner radius keys on a box saved with no area cannot become fractions of its short side; track omitted'
    note('corner-radius-zero-box', message)
  } else if (isFramingTrack(mapping.target) && (isLottieClip(clip) || clip.type === 'audio')) {
    const message = `Animation of ${name} has no home on a ${isLottieClip(clip) ? 'Lottie' : 'audio'} clip`
    note('unknown-keyframe-property', message, { property })
  } else {
    // A box without width gives a scale of 1 / 0 = Infinity, and 0 * Infinity is NaN. If the pan
    // is 0 throughout, a scale of 0 leaves just the offset, and the centre stays at 0.5.
    const isStillPanOfNothing =
      name.startsWith('cropOffset') && mapping.scale === Infinity && isAllZero()
    return isStillPanOfNothing ? { ...mapping, scale: 0 } : mapping
  }
  return undefined
}

/**
 * Covers crop, zoom and corner radius, which usableMappingOf refuses for Lottie and audio clips.
 */
function isFramingTrack(target: TrackName): boolean {
  return target !== 'opacity' && !target.startsWith('transform.')
}

function convertTrack(
  { keyframes }: ScalarTrack,
  { target, scale, offset }: Mapping,
  speed: number,
): KeyframeTrack {
  // The limits are in native units. A crop of 1.2 becomes 0.999999 and a radius of -0.1 becomes 0,
  // but a zoom below 1 throws, and the guard in readPropertyTracks then omits that track. Other
  // targets pass unchanged.
  const clamp = (value: number) => {
    if (target === 'zoom.factor') {
      const factor = settled(value, 1)
      if (factor < 1) throw new Error('Zoom keyframes must be at least one')
      return factor
    }
    if (target.startsWith('crop.')) return Math.min(LARGEST_CROP, Math.max(0, value))
    return target.startsWith('cornerRadius.') ? Math.min(1, Math.max(0, value)) : value
  }
  return readSavedKeyframes(keyframes, { speed, scale, offset, clamp })
}
