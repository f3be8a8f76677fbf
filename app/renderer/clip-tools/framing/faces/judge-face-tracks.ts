import {
  type FaceBox,
  type FaceFrame,
  isFacecamSized,
  isLargeEnough,
  MOST_FACES,
  samePerson,
  sameRow,
  summaryBox,
} from './face-boxes.ts'
import {
  type FaceTrack,
  isSteadySize,
  isStillTrack,
  MIN_TRACK_LOOKS,
  movesApart,
  movesWithFace,
  tracksByShot,
} from './face-tracks.ts'
import { meanOf, upperMedian } from './statistics.ts'

/** A person for certain; a large face that nothing confirms; anything else that may be one. */
export type Verdict = 'people' | 'alone' | 'unsure'
export type FaceVerdicts = Record<Verdict, Set<FaceBox>>

type KnownTrack = FaceTrack & {
  mean: FaceBox
  /** It was seen long enough for its stillness to mean something. */
  isJudged: boolean
  isStill: boolean
  isRigid: boolean
  isCrowd: boolean
  isCandidate: boolean
  isSure: boolean
}

type Evidence = { frames: readonly FaceFrame[]; tracks: KnownTrack[]; cornerSupport: number }

const LARGE_FACE_HEIGHT = 0.2
/** A person may hold still for a while, but not for this long. */
const STILL_SECONDS = 8

function crowdFacesOf({ faces }: FaceFrame): FaceBox[] {
  if (faces.length <= MOST_FACES) return []
  const usual = upperMedian(faces.map(({ height }) => height))
  return faces.filter(({ height }) => height < 1.5 * usual)
}

function companionsOf<Track extends FaceTrack>(track: Track, tracks: readonly Track[]): Track[] {
  return tracks.filter((other) => other !== track && other.shot === track.shot)
}

function knownTracksOf(frames: readonly FaceFrame[], cuts: readonly number[]): KnownTrack[] {
  const crowd = new Set(frames.flatMap(crowdFacesOf))
  const solitary = new Set(frames.flatMap(({ faces }) => (faces.length === 1 ? faces : [])))
  const tracks = tracksByShot(frames, cuts)

  return tracks.map((track) => {
    const { looks } = track
    const faces = looks.map(({ face }) => face)
    const companions = companionsOf(track, tracks)
    const mean = summaryBox(faces, meanOf)
    const seconds = looks.at(-1)!.time - looks[0]!.time
    const isStill = isStillTrack(looks)
    const isJudged = looks.length >= MIN_TRACK_LOOKS && (!isStill || seconds >= STILL_SECONDS)
    const isCrowd = faces.some((face) => crowd.has(face))
    const isRigid = companions.some((other) => movesWithFace(looks, other.looks))
    const isCandidate =
      !isRigid && !isCrowd && (isJudged ? !isStill : mean.height >= LARGE_FACE_HEIGHT)
    const isSure =
      isCandidate &&
      (isJudged ||
        faces.every((face) => solitary.has(face)) ||
        companions.some((other) => movesApart(looks, other.looks)))
    return { ...track, mean, isJudged, isStill, isRigid, isCrowd, isCandidate, isSure }
  })
}

/** The face was away between the two tracks, so it is no fixture of the picture. */
function hasGap(track: KnownTrack, other: KnownTrack, frames: readonly FaceFrame[]): boolean {
  const [earlier, later] =
    track.looks[0]!.time <= other.looks[0]!.time ? [track, other] : [other, track]
  const from = earlier.looks.at(-1)!.time
  const to = later.looks[0]!.time
  return frames.some(
    ({ time, faces }) =>
      time > from && time < to && !faces.some((face) => samePerson(track.mean, face)),
  )
}

function recurs(track: KnownTrack, { tracks, frames }: Evidence): boolean {
  const witnesses = tracks.filter(
    (other) =>
      other.isCandidate &&
      other.shot !== track.shot &&
      samePerson(other.mean, track.mean) &&
      (other.isSure || hasGap(track, other, frames)),
  )
  return (
    witnesses.some(({ isSure }) => isSure) || new Set(witnesses.map(({ shot }) => shot)).size > 1
  )
}

function verdictOf(track: KnownTrack, evidence: Evidence): Verdict | undefined {
  const { mean } = track
  if (track.isSure || recurs(track, evidence)) return 'people'
  if (track.isRigid || track.isCrowd) return undefined

  const hasRowPartner = companionsOf(track, evidence.tracks).some(
    (other) => other.isJudged && other.isCandidate && sameRow(mean, other.mean),
  )
  // A judged track that moves is sure, so what is left here is still.
  if (track.isJudged) return isFacecamSized(mean) || hasRowPartner ? 'people' : undefined
  if (isFacecamSized(mean)) {
    const support = evidence.tracks
      .filter((other) => !other.isCrowd && samePerson(other.mean, mean))
      .reduce((sum, { looks }) => sum + looks.length, 0)
    return support >= evidence.cornerSupport ? 'people' : 'unsure'
  }
  if (hasRowPartner && isSteadySize(track.looks)) return 'people'
  return mean.height >= LARGE_FACE_HEIGHT ? 'alone' : 'unsure'
}

/**
 * Tells people from posters, crowds and false finds. `cornerSupport` is how often a small face in
 * a corner must be seen to count as a person.
 */
export function judgeFaceTracks(
  allFrames: readonly FaceFrame[],
  cuts: readonly number[],
  cornerSupport: number,
): FaceVerdicts {
  const frames = allFrames.map(({ time, faces }) => ({ time, faces: faces.filter(isLargeEnough) }))
  const evidence = { frames, tracks: knownTracksOf(frames, cuts), cornerSupport }
  const verdicts: FaceVerdicts = { people: new Set(), alone: new Set(), unsure: new Set() }
  for (const track of evidence.tracks) {
    const verdict = verdictOf(track, evidence)
    if (verdict) for (const { face } of track.looks) verdicts[verdict].add(face)
  }
  return verdicts
}
