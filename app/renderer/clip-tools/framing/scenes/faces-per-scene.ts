import { cheapestOf } from '../../layouts/geometry/index.ts'
import {
  type DetectedFaces,
  type FaceBox,
  framesInRange,
  isLargeEnough,
  summaryBox,
  tallFacesOf,
  upperMedian,
} from '../faces/index.ts'
import { contentTypeFraming } from './content-type-framing.ts'
import { type SceneFraming, type SceneSubject, type SourceSpan } from './scene-framing.ts'

/** The usual places of the people who are seen most of the time. */
export function usualFacesIn({ start, end }: SourceSpan, detected: DetectedFaces): FaceBox[] {
  const frames = framesInRange(detected, start, end)
  const lineups = frames.map(({ faces }) =>
    tallFacesOf(faces, 0.5)
      .filter(isLargeEnough)
      .sort((a, b) => a.x - b.x),
  )
  const count = upperMedian(lineups.map(({ length }) => length))
  const complete = lineups.filter(({ length }) => length === count)
  return Array.from({ length: count }, (_, slot) =>
    summaryBox(
      complete.map((lineup) => lineup[slot]!),
      upperMedian,
    ),
  )
}

function nearestRange<Range extends SourceSpan>(ranges: readonly Range[], span: SourceSpan) {
  return cheapestOf(ranges, ({ start, end }) => Math.max(0, start - span.end, span.start - end))
}

function subjectOf(span: SourceSpan, detected: DetectedFaces): SceneSubject {
  const frames = framesInRange(detected, span.start, span.end)
  const { buildSceneSegments } = contentTypeFraming()
  const segments = buildSceneSegments(frames, detected.cuts, span.end, span.start)
  const { kind, faces, overlay, isGameplay } = cheapestOf(
    segments,
    ({ start, end }) => start - end,
  )!

  const people = kind === 'facecam' ? [] : usualFacesIn(span, detected)
  if (people.length > 1) return { kind: 'people', faces: people }
  // The detector easily loses a face as small as a corner camera's.
  const camera = kind === 'content' && nearestRange(detected.overlays, span)
  if (camera) return { kind: 'facecam', faces: [camera.face], overlay: camera.overlay }
  return { kind, faces, overlay, isGameplay }
}

/** Who is seen in each scene of a clip. */
export function facesPerScene(
  spans: readonly SourceSpan[],
  detected: DetectedFaces,
): SceneFraming[] {
  const first = Math.min(...spans.map(({ start }) => start))
  const last = Math.max(...spans.map(({ end }) => end))
  const overlays = detected.overlays.filter(({ start, end }) => end > first && start < last)
  return spans.map((span) => ({ ...span, ...subjectOf(span, { ...detected, overlays }) }))
}
