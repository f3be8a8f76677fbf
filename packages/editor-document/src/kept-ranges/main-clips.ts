import {
  allLayers,
  type CutMaterial,
  type EditorDocument,
  itemDurationTicks,
  secondsToTicks,
  type Tick,
  ticksToSeconds,
  type TimelineItem,
  type VideoClip,
  walkItems,
} from '../index.ts'
import { isKept, joinedPieces, type Piece } from './joined-pieces.ts'
import { isOfMainVideo, type KeptRange, storedMainTranscript } from './main-video.ts'
import { cutMaterialOf, frameTicksOf } from './rows.ts'
import {
  clipsOfScene,
  dividedBy,
  type FilmPart,
  isScene,
  scenesOf,
  type SourceSpan,
  sourceSpanOf,
  withClips,
} from './scenes.ts'
import { filmOf, wholeFilmOf } from './whole-film.ts'

type CutScene = CutMaterial['scenes'][number]

/** The main row that plays the ranges and nothing else of its video, and what it then lacks. */
export function mainClipsForRanges(
  document: EditorDocument,
  ranges: readonly KeptRange[],
): { film: FilmPart[]; cut: CutScene[] } {
  const frame = frameTicksOf(document)
  const spans = spansOf(ranges, frame)
  const { parts, torn } = wholeFilmOf(document, spans)
  const divided = parts.flatMap((part): Piece[] => {
    const pieces = isScene(part) ? dividedBy(part, spans, frame) : [{ part, spanIndex: 0 }]
    return pieces.map((piece) => ({ ...piece, isTorn: torn.has(part) }))
  })
  const joined = joinedPieces(divided, storedMainTranscript(document) ?? [], frame)
  const pieces = withLastTransitionCut(withOwnIds(document, joined))
  // What was cut from another video returns only when that is the main one again.
  const isOfFilm = isOfMainVideo(document)
  const others = cutMaterialOf(document).scenes.filter(({ clip }) => !isOfFilm(clip))
  return { film: laidEndToEnd(pieces.filter(isKept)), cut: [...cutScenesOf(pieces), ...others] }
}

/** The order of a film: ranges of its main video, and clips of other ones */
export type FilmOrder = readonly (KeptRange | VideoClip)[]

const isRange = (each: KeptRange | VideoClip): each is KeptRange => 'startTime' in each

/** What stands on the main row, each with its place in an order: what stands behind a scene belongs there. */
function placedIn(document: EditorDocument, order: FilmOrder) {
  let place = -1
  return filmOf(document).map((part) => {
    if (isScene(part)) {
      const { start, end } = sourceSpanOf(part)
      const middle = ticksToSeconds((start + end) / 2)
      place = order.findIndex(
        (each) => isRange(each) && each.startTime <= middle && middle < each.endTime,
      )
    }
    return { part, place }
  })
}

/** Whether the film follows this order already, and lacks no clip of another video */
export const isInOrder = (document: EditorDocument, order: FilmOrder): boolean =>
  order.every(isRange) &&
  placedIn(document, order).every(({ place }, at, all) => place >= (all[at - 1]?.place ?? -1))

/** The main row with its scenes in this order, and the clips of other videos among them */
export function mainClipsInOrder(document: EditorDocument, order: FilmOrder): FilmPart[] {
  const others = order.flatMap((each, place) =>
    isRange(each) ? [] : { part: { clip: { ...each, id: `part-${place}` } }, place },
  )
  const parts = [...placedIn(document, order), ...others]
  return laidEndToEnd(parts.toSorted((one, other) => one.place - other.place))
}

/** In source order. Where ranges only touch, a scene is divided; where they overlap, it is not. */
function spansOf(ranges: readonly KeptRange[], frame: Tick): SourceSpan[] {
  const spans: SourceSpan[] = []
  for (const { startTime, endTime } of ranges.toSorted((a, b) => a.startTime - b.startTime)) {
    const span = { start: secondsToTicks(startTime), end: secondsToTicks(endTime) }
    const last = spans.at(-1)
    if (last && span.start < last.end - frame / 2) last.end = Math.max(last.end, span.end)
    else spans.push(span)
  }
  return spans
}

/** The first kept piece of a clip keeps its id; the others get one that nothing else has. */
function withOwnIds(document: EditorDocument, pieces: readonly Piece[]): Piece[] {
  const { project } = document
  const replaced = new Set<TimelineItem>(scenesOf(document).flatMap(clipsOfScene))
  const rows = [...allLayers(project), ...cutMaterialOf(document).layers]
  const others = rows.flatMap(({ clips }) => clips.filter((clip) => !replaced.has(clip)))
  const scenes = pieces.flatMap(({ part }) => (isScene(part) ? clipsOfScene(part) : []))
  const known = new Set([...walkItems(others)].map(({ item }) => item.id))
  for (const { id } of scenes) known.add(id)

  const used = new Set<string>()
  function ownIdOf(id: string, spanIndex: number): string {
    let [ownId, number] = [id, Math.max(0, spanIndex)]
    if (used.has(id)) while (known.has(ownId)) ownId = `${id}-${number++}`
    known.add(ownId)
    used.add(ownId)
    return ownId
  }
  const renamed = new Map(
    [...pieces.filter(isKept), ...pieces.filter((piece) => !isKept(piece))].map((piece) => {
      const rename = (clip: VideoClip) => ({ ...clip, id: ownIdOf(clip.id, piece.spanIndex) })
      return [piece, isScene(piece.part) ? withClips(piece.part, rename) : piece.part]
    }),
  )
  return pieces.map((piece) => ({ ...piece, part: renamed.get(piece)! }))
}

/** The last scene has nothing to give way to when what followed it is cut. */
function withLastTransitionCut(pieces: readonly Piece[]): Piece[] {
  const index = pieces.findLastIndex((piece) => isKept(piece) && isScene(piece.part))
  const [last, next] = [pieces[index]?.part, pieces[index + 1]]
  if (!isScene(last) || !next || isKept(next) || !isScene(next.part)) return [...pieces]
  const { transitionOut: transitionIn, ...clip } = last.clip
  const cut = transitionIn && next.part.isStart ? { ...next.part, transitionIn } : next.part
  return pieces
    .with(index, { ...pieces[index]!, part: { ...last, clip } })
    .with(index + 1, { ...next, part: cut })
}

function laidEndToEnd(pieces: readonly Pick<Piece, 'part'>[]): FilmPart[] {
  let startTicks = 0
  return pieces.map(({ part }) => {
    const placed = isScene(part)
      ? withClips(part, (clip) => ({ ...clip, startTicks }))
      : { clip: { ...part.clip, startTicks } }
    startTicks += itemDurationTicks(part.clip)
    return placed
  })
}

function cutScenesOf(pieces: readonly Piece[]): CutScene[] {
  let after: string | undefined
  return pieces.flatMap((piece, index) => {
    if (!isKept(piece) && isScene(piece.part)) {
      return { ...piece.part, after, before: pieces[index + 1]?.part.clip.id }
    }
    after = piece.part.clip.id
    return []
  })
}
