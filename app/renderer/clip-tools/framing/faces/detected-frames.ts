/*
 * Arranges a detection file for quick reading by time. Face samples are grouped under frame
 * numbers, shots are sorted, and each corner camera is joined to its shot and to a typical face
 * box. All of this is done once in detectedFacesOf; framesInRange then looks up only the frames of
 * the range it is asked for.
 */
import type { FaceDetections } from '@kavrix/service-records'

import type { CropRegion } from '../../layouts/geometry/index.ts'
import { type FaceBox, type FaceFrame, summaryBox } from './face-boxes.ts'
import { upperMedian } from './statistics.ts'

const DEFAULT_FACE_FPS = 4

/** A corner camera over the length of its shot, with the usual place of the face inside it. */
type FacecamOverlay = { start: number; end: number; overlay: CropRegion; face: FaceBox }

/** A detection file arranged once, so that a clip reads only its own frames. */
export type DetectedFaces = {
  fps: number
  /**
   * Holds only frames with at least one face; framesInRange fills the gaps with empty lists.
   */
  facesByFrame: ReadonlyMap<number, readonly FaceBox[]>
  /** In seconds, in the order of the source. */
  shots: readonly { start: number; end: number }[]
  /** The starts of the shots. */
  cuts: readonly number[]
  overlays: readonly FacecamOverlay[]
}

type Sample = FaceDetections['tracks'][number]['samples'][number]

const faceOf = ([, x, y, width, height]: Sample): FaceBox => ({ x, y, width, height })

function overlayBoxOf({ x, y, w, h }: FaceDetections['boxes'][number]): CropRegion {
  return { x, y, width: w, height: h }
}

function faceSamplesByFrame({ tracks, boxes }: FaceDetections, fps: number) {
  // Boxes are keyed by track, so every face of a corner camera's track carries that camera's
  // overlay.
  const overlays = new Map(boxes.map((box) => [box.track, overlayBoxOf(box)]))
  const frames = new Map<number, FaceBox[]>()
  for (const { id, samples } of tracks) {
    const overlay = overlays.get(id)
    for (const sample of samples) {
      // Samples go to the nearest frame: at 4 frames a second, one at 1.1 s gives 4.4 and lands on
      // frame 4.
      const index = Math.round(sample[0] * fps)
      if (!frames.has(index)) frames.set(index, [])
      frames.get(index)!.push({ ...faceOf(sample), ...(overlay && { overlay }) })
    }
  }
  return frames
}

function facecamOverlays({ scenes, tracks, boxes }: FaceDetections): FacecamOverlay[] {
  const shots = new Map(scenes.map((shot) => [shot.id, shot]))
  const samplesOf = new Map(tracks.map(({ id, samples }) => [id, samples]))
  return boxes.flatMap((box) => {
    const shot = shots.get(box.scene)
    // A box may name no track. Without a known shot or any samples there is no face to summarise,
    // and the box is left out.
    const samples = box.track == null ? undefined : samplesOf.get(box.track)
    if (!shot || !samples?.length) return []
    const face = summaryBox(samples.map(faceOf), upperMedian)
    return [{ start: shot.start, end: shot.end, overlay: overlayBoxOf(box), face }]
  })
}

export function detectedFacesOf(detections: FaceDetections): DetectedFaces {
  const fps = detections.face_fps ?? DEFAULT_FACE_FPS
  // Sorts a copy, so the parsed detections keep their order; cuts then follows the same order as
  // shots.
  const shots = detections.scenes.toSorted((a, b) => a.start - b.start)
  return {
    fps,
    facesByFrame: faceSamplesByFrame(detections, fps),
    shots,
    cuts: shots.map(({ start }) => start),
    overlays: facecamOverlays(detections),
  }
}

export function framesInRange(
  { fps, facesByFrame }: DetectedFaces,
  start: number,
  end: number,
): FaceFrame[] {
  const frames: FaceFrame[] = []
  // The start is included and the end is not, so ranges that meet share no frame. At 4 frames a
  // second, 0.3 to 1 gives frames 2 and 3, at 0.5 s and 0.75 s.
  for (let index = Math.ceil(start * fps); index < end * fps; index++) {
    frames.push({ time: index / fps, faces: facesByFrame.get(index) ?? [] })
  }
  return frames
}
