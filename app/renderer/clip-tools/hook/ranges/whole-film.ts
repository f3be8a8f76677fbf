import {
  type CaptionWord,
  type CutMaterial,
  type EditorDocument,
  mergeFields,
  type Tick,
  withNearbyWords,
} from '@kavrix/editor-document'

import { clipCovering, isOfMainVideo, mainRowOf, storedMainTranscript } from './main-video.ts'
import { type Returned, type WholeFilm, withPresentLooks } from './present-looks.ts'
import { cutMaterialOf, floorToFrame, frameTicksOf } from './rows.ts'
import {
  dividedBy,
  type FilmPart,
  isScene,
  meetInSource,
  OUTSIDE,
  type Scene,
  scenesOf,
  type SourceSpan,
  sourceSpanOf,
  withClips,
} from './scenes.ts'

type CutScene = CutMaterial['scenes'][number]

/**
 * All that cuts took out of the main row is back in place, as is what the spans take in for the first
 * time. Neither need be in the order of the source.
 */
export function wholeFilmOf(document: EditorDocument, spans: readonly SourceSpan[]): WholeFilm {
  const scenes = scenesOf(document)
  const sceneOf = new Map<unknown, Scene>(scenes.map((scene) => [scene.clip, scene]))
  const film: FilmPart[] = (mainRowOf(document)?.clips ?? []).map(
    (clip) => sceneOf.get(clip) ?? { clip },
  )
  const frame = frameTicksOf(document)
  const returned = putBack(film, document, scenes)
  const whole = withPresentLooks(film, returned, frame)
  takeIn(whole.parts, spans, frame, storedMainTranscript(document) ?? [])
  return whole
}

/** From the last one on, so that each finds in place what followed it. */
function putBack(film: FilmPart[], document: EditorDocument, scenes: readonly Scene[]): Returned {
  const frame = frameTicksOf(document)
  const returned: Returned = new Map()
  // In the editor a clip may have been pulled out again over what was cut beside it.
  const shown = scenes.map(sourceSpanOf).sort((a, b) => a.start - b.start)
  const isOfFilm = isOfMainVideo(document)
  for (const cut of cutMaterialOf(document).scenes.toReversed()) {
    if (!isOfFilm(cut.clip)) continue
    const { before: _before, after: _after, transitionIn, ...scene } = cut
    const missing = dividedBy(captionedLike(scene, scenes), shown, frame)
      .filter(({ spanIndex }) => spanIndex === OUTSIDE)
      .map(({ part }) => part)
    const place = placeOf(cut, film)
    const previous = film[place - 1]
    if (transitionIn && isScene(previous) && !previous.clip.transitionOut) {
      film[place - 1] = { ...previous, clip: { ...previous.clip, transitionOut: transitionIn } }
    }
    film.splice(place, 0, ...missing)
    for (const part of missing) returned.set(part, cut)
  }
  return returned
}

/** Captions are made, removed, hidden and shown for a whole video, also while a part of it is cut. */
function captionedLike(scene: Scene, shown: readonly Scene[]): Scene {
  const stateOf = ({ clip: { captioned } }: Scene) => captioned && (captioned.hidden ?? 'as all')
  const [first] = shown
  if (!first || shown.some((other) => stateOf(other) === stateOf(scene))) return scene
  const { captioned: own, ...clip } = scene.clip
  if (!first.clip.captioned) return { ...scene, clip }
  const { fromTicks: _from, toTicks: _to, words: _words, ...like } = first.clip.captioned
  const captioned = own ? mergeFields(own, { hidden: like.hidden }) : like
  return { ...scene, clip: { ...clip, captioned } }
}

/** By its neighbours, which a split or a move leaves their ids. */
function placeOf({ clip, before, after }: CutScene, film: readonly FilmPart[]): number {
  const indexOf = (id: string) => film.findIndex((part) => part.clip.id === id)
  if (before === undefined) {
    return 1 + Math.max(film.findLastIndex(isScene), after === undefined ? -1 : indexOf(after))
  }
  const next = indexOf(before)
  return next === -1 ? placeInSource(clip.contentInTicks, film) : next
}

/** Behind the scene that it follows in the source, or before the first. */
function placeInSource(contentTicks: Tick, film: readonly FilmPart[]): number {
  const scenes = film.filter(isScene)
  const earlier = scenes.filter(({ clip }) => clip.contentInTicks < contentTicks)
  const startOf = ({ clip }: Scene) => clip.contentInTicks
  const last = earlier.toSorted((a, b) => startOf(b) - startOf(a))[0]
  const first = scenes.toSorted((a, b) => startOf(a) - startOf(b))[0]
  return last ? film.indexOf(last) + 1 : first ? film.indexOf(first) : film.length
}

/** Adds scenes for the moments of the spans that the film never had. */
function takeIn(
  film: FilmPart[],
  spans: readonly SourceSpan[],
  frame: Tick,
  transcript: readonly CaptionWord[],
): void {
  const scenes = film.filter(isScene)
  // At another speed a scene shows whole frames of the film, and may lack some of the source.
  const slackAt = ({ clip: { speed = 1 } }: Scene) => (speed === 1 ? 0 : frame * speed)
  const known = scenes
    .map((scene) => ({ ...sourceSpanOf(scene), slack: slackAt(scene) }))
    .sort((a, b) => a.start - b.start)
  for (const span of spans) {
    let cursor = floorToFrame(span.start, frame)
    let slack = 0
    for (const next of [...known, { start: span.end, end: Infinity, slack: 0 }]) {
      const durationTicks = floorToFrame(Math.min(next.start, span.end) - cursor, frame)
      if (durationTicks > Math.max(slack, next.slack)) {
        const place = placeInSource(cursor, film)
        const like = sceneAt(scenes, cursor)
        const taken = sceneLike(like, film[place - 1], cursor, durationTicks)
        film.splice(place, 0, withWordsBeside(taken, scenes, transcript, frame))
      }
      // What is taken in plays at its own speed, and so begins with a whole frame of the source.
      if (next.end > cursor) [cursor, slack] = [floorToFrame(next.end + 1, frame), next.slack]
    }
  }
}

function sceneAt(scenes: readonly Scene[], contentTicks: Tick): Scene {
  const distanceOf = ({ clip }: Scene) => Math.abs(clip.contentInTicks - contentTicks)
  return (
    scenes.find(({ clip }) => clipCovering([clip], contentTicks)) ??
    scenes.reduce((nearest, scene) => (distanceOf(scene) < distanceOf(nearest) ? scene : nearest))
  )
}

/**
 * The editor may have trimmed the moment off a scene beside it, whose words still have what was
 * corrected and deleted there.
 */
function withWordsBeside(
  taken: Scene,
  scenes: readonly Scene[],
  transcript: readonly CaptionWord[],
  frame: Tick,
): Scene {
  const own = scenes
    .filter((scene) => meetInSource(scene, taken, frame) || meetInSource(taken, scene, frame))
    .find(({ clip }) => clip.captioned?.words?.length)?.clip.captioned?.words
  if (!own) return taken
  const [from, to] = [own[0]!.startTicks, own.at(-1)!.startTicks]
  const words = [
    ...transcript.filter(({ startTicks }) => startTicks < from),
    ...own,
    ...transcript.filter(({ startTicks }) => startTicks > to),
  ]
  return withClips(taken, (clip) =>
    clip.captioned ? withNearbyWords({ ...clip, captioned: { ...clip.captioned, words } }) : clip,
  )
}

/** Another moment, with its own words and speed, that leaves the film as the scene before it did. */
function sceneLike(
  scene: Scene,
  previous: FilmPart | undefined,
  contentInTicks: Tick,
  durationTicks: Tick,
): Scene {
  const transitionOut = isScene(previous) ? previous.clip.transitionOut : undefined
  const taken = withClips(scene, (clip) =>
    mergeFields(clip, {
      contentInTicks,
      durationTicks,
      speed: undefined,
      transitionOut,
      captioned:
        clip.captioned &&
        mergeFields(clip.captioned, { words: undefined, fromTicks: undefined, toTicks: undefined }),
    }),
  )
  return { ...taken, isStart: false, isEnd: false }
}
