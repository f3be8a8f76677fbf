import type { CutMaterial, EditorDocument, Tick } from '@kavrix/editor-document'

import { clipCovering, isOfMainVideo, mainRowOf } from './main-video.ts'
import { cutMaterialOf, frameTicksOf, snapToFrame } from './rows.ts'
import {
  dividedBy,
  type FilmPart,
  isScene,
  joinedScene,
  OUTSIDE,
  type Scene,
  scenesOf,
  type SourceSpan,
  sourceSpanOf,
  withClips,
} from './scenes.ts'

type CutScene = CutMaterial['scenes'][number]

/**
 * The main row with all that cuts took out of it back in place, and with what the spans take in for
 * the first time. Neither need be in the order of the source.
 */
export function wholeFilmOf(document: EditorDocument, spans: readonly SourceSpan[]): FilmPart[] {
  const scenes = scenesOf(document)
  const sceneOf = new Map<unknown, Scene>(scenes.map((scene) => [scene.clip, scene]))
  const film: FilmPart[] = (mainRowOf(document)?.clips ?? []).map(
    (clip) => sceneOf.get(clip) ?? { clip },
  )
  putBack(film, document, scenes)
  takeIn(film, spans, frameTicksOf(document))
  return joinedParts(film)
}

/** From the last one on: how a scene gives way to the next is known to its last part alone. */
function joinedParts(film: readonly FilmPart[]): FilmPart[] {
  const joined: FilmPart[] = []
  for (const part of film.toReversed()) {
    const next = joined.at(-1)
    const both = isScene(part) && isScene(next) ? joinedScene(part, next) : undefined
    if (both) joined.pop()
    joined.push(both ?? part)
  }
  return joined.toReversed()
}

/** From the last one on, so that each finds in place what followed it. */
function putBack(film: FilmPart[], document: EditorDocument, scenes: readonly Scene[]): void {
  const frame = frameTicksOf(document)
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
  }
}

/** Captions are made and removed for a whole video, also while a part of it is cut. */
function captionedLike(scene: Scene, shown: readonly Scene[]): Scene {
  const isCaptioned = ({ clip }: Scene) => clip.captioned !== undefined
  const [first] = shown
  if (!first || shown.some((other) => isCaptioned(other) === isCaptioned(scene))) return scene
  const { captioned: _own, ...clip } = scene.clip
  const { fromTicks: _from, toTicks: _to, ...captioned } = first.clip.captioned ?? {}
  return { ...scene, clip: isCaptioned(scene) ? clip : { ...clip, captioned } }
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
function takeIn(film: FilmPart[], spans: readonly SourceSpan[], frame: Tick): void {
  const scenes = film.filter(isScene)
  const known = scenes.map(sourceSpanOf).sort((a, b) => a.start - b.start)
  for (const span of spans) {
    let cursor = snapToFrame(span.start, frame)
    for (const { start, end } of [...known, { start: span.end, end: Infinity }]) {
      const durationTicks = snapToFrame(Math.min(start, span.end) - cursor, frame)
      // Scenes that meet may lie a frame apart.
      if (durationTicks > frame) {
        const place = placeInSource(cursor, film)
        const like = sceneAt(scenes, cursor)
        film.splice(place, 0, sceneLike(like, film[place - 1], cursor, durationTicks))
      }
      cursor = Math.max(cursor, end)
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

/** Another moment, at its own speed, that leaves the film as the scene before it did. */
function sceneLike(
  scene: Scene,
  previous: FilmPart | undefined,
  contentInTicks: Tick,
  durationTicks: Tick,
): Scene {
  const transitionOut = isScene(previous) ? previous.clip.transitionOut : undefined
  const taken = withClips(scene, ({ speed: _speed, transitionOut: _transition, ...clip }) => ({
    ...clip,
    ...(transitionOut && { transitionOut }),
    contentInTicks,
    durationTicks,
  }))
  return { ...taken, isStart: false, isEnd: false }
}
