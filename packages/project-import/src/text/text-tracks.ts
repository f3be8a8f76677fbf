/*
 * Sorts the keyframe tracks of a text clip into those that act on the clip and those that act on
 * its text, renamed to the document's paths. Tracks for a text animator's selector are written
 * into the animation objects that the caller passes, so these must exist beforehand. The effect
 * groups that tracks animate are gathered in `keep`, in the form that `convertTextPaint` takes as
 * an option. An error in one track is reported and drops that track alone.
 */
import { type KeyframeTrack, readSavedKeyframes, type TextAnimation } from '@kavrix/editor-document'
import { exactQuotient, TEXT_TRACK_PATHS } from '@kavrix/engine/catalogue'

import { errorMessageOf, type ReportIssue } from '../issues/index.ts'
import { listOf, recordOrEmpty, type SavedRecord } from '../saved-values.ts'
import type { KeptGroups } from './styles/index.ts'

/**
 * `owner` picks the record of TextTracks that takes the track and `name` is its key there. With
 * `inEm`, the values are divided by the font size.
 */
type TrackHome = {
  owner: 'clip' | 'text'
  name: string
  inEm?: true
  /** The effect group that the style must hold for the track to act on. */
  group?: keyof KeptGroups
  /** The clip field that takes this property over. */
  overriddenBy?: string
}

/**
 * Later entries win over earlier ones with the same key, so the order matters around the spread of
 * TEXT_TRACK_PATHS. The group of those entries is the part of the path before its first dot.
 */
const TRACK_HOMES = new Map<unknown, TrackHome>([
  ['scaleX', { owner: 'text', name: 'renderScale' }],
  ['borderRadius', { owner: 'text', name: 'boxRadius', inEm: true }],
  ['boxPaddingX', { owner: 'text', name: 'boxPaddingX', inEm: true }],
  ['boxPaddingY', { owner: 'text', name: 'boxPaddingY', inEm: true }],
  ['fontSize', { owner: 'text', name: 'fontSize' }],
  [
    'letterSpacing',
    { owner: 'text', name: 'letterSpacing', overriddenBy: 'letterSpacingAnimation' },
  ],
  ['lineHeight', { owner: 'text', name: 'lineHeight', overriddenBy: 'lineHeightAnimation' }],
  ...Object.entries(TEXT_TRACK_PATHS).map(([property, name]): [string, TrackHome] => [
    property,
    { owner: 'text', name, group: name.split('.')[0] as keyof KeptGroups },
  ]),
  ['positionX', { owner: 'clip', name: 'transform.x' }],
  ['positionY', { owner: 'clip', name: 'transform.y' }],
  ['rotation', { owner: 'clip', name: 'transform.rotation' }],
  ['alpha', { owner: 'clip', name: 'opacity' }],
])

/**
 * The first part is greedy, so an id may hold underscores: `ta_a_end_offset` gives the id `a_end`
 * and the bound `offset`.
 */
const SELECTOR_TRACK = /^ta_(.+)_(start|end|offset)$/

export type TextTracks = {
  clip?: Record<string, KeyframeTrack>
  text?: Record<string, KeyframeTrack>
  /** The effect groups that these tracks animate. */
  keep: KeptGroups
}

/** The keyframed properties of a text clip. Selector tracks go into the given animations. */
export function convertTextTracks(
  clip: SavedRecord,
  fontSize: number,
  animations: readonly TextAnimation[],
  report: ReportIssue,
): TextTracks {
  const tracks: TextTracks = { keep: {} }
  for (const [index, stored] of listOf(recordOrEmpty(clip.propertyAnimator).tracks).entries()) {
    const { property, keyframes } = recordOrEmpty(stored)
    try {
      if (!Array.isArray(keyframes)) throw new Error('Missing keyframes')
      // An empty list is passed over without a report, unlike a missing one.
      if (keyframes.length === 0) continue
      // The sign of a scale only mirrors the text, and the clip's transform says that.
      const clamp = property === 'scaleX' ? Math.abs : undefined
      // Runs before the property is looked up, so an error in reading is reported even for a
      // `scaleY` track, which is otherwise passed over.
      const track = readSavedKeyframes(keyframes, { speed: 1, clamp })
      // A text scales evenly, by its horizontal factor.
      if (property === 'scaleY' || addSelectorTrack(animations, property, track)) continue
      const home = TRACK_HOMES.get(property)
      if (!home) throw new Error(`Unknown text property track ${property}`)
      // The track is left out without a report, and before its group could be added to `keep`.
      if (home.overriddenBy && clip[home.overriddenBy]) continue
      if (home.group) tracks.keep[home.group] = true
      // `clip` and `text` stay undefined until a first track needs them.
      const owned = (tracks[home.owner] ??= {})
      owned[home.name] = home.inEm ? trackInEm(track, fontSize) : track
    } catch (error) {
      report({
        code: 'invalid-text-keyframes',
        path: `tracks[${index}]`,
        message: `${errorMessageOf(error)}; track omitted`,
        details: { property },
      })
    }
  }
  return tracks
}

function addSelectorTrack(
  animations: readonly TextAnimation[],
  property: unknown,
  track: KeyframeTrack,
): boolean {
  // No match leaves `bound` undefined, and the caller goes on to TRACK_HOMES.
  const [, id, bound] = SELECTOR_TRACK.exec(String(property)) ?? []
  if (!bound) return false
  const animation = animations.find((candidate) => candidate.id === id)
  if (!animation) throw new Error(`Selector track refers to missing animator ${id}`)
  // Changes the caller's object. The spread keeps bounds set by earlier tracks, so `start` and
  // `end` can arrive one after the other.
  animation.selectorAnimation = { ...animation.selectorAnimation, [bound]: track }
  return true
}

function trackInEm(track: KeyframeTrack, fontSize: number): KeyframeTrack {
  const inEm = <Key extends { value: number }>(key: Key): Key => ({
    ...key,
    value: exactQuotient(key.value, fontSize),
  })
  // Coincident keys carry values of their own and need the same division: at a font size of 48, a
  // 24 becomes 0.5 in both places.
  return track.map((key) => ({ ...inEm(key), coincident: key.coincident?.map(inEm) }))
}
