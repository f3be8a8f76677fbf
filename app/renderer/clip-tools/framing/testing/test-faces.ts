import type { FaceDetections } from '@kavrix/service-records'

import type { FaceBox, FaceFrame } from '../faces/index.ts'

/** A face by its centre, square in a 16:9 picture. */
export function faceAt(x: number, y: number, height: number): FaceBox {
  const width = (height * 9) / 16
  return { x: x - width / 2, y: y - height / 2, width, height }
}

/** A living head; heads of different paces move independently. */
export function swaying(face: FaceBox, time: number, pace = 3): FaceBox {
  return { ...face, x: face.x + 0.1 * face.width * Math.sin(pace * time) }
}

/** Four frames a second. */
export function framesOf(seconds: number, facesAt: (time: number) => FaceBox[]): FaceFrame[] {
  return Array.from({ length: seconds * 4 }, (_, index) => ({
    time: index / 4,
    faces: facesAt(index / 4),
  }))
}

/** Shots of ten seconds each. A face with an overlay sits in a corner camera. */
export function detectionsOf(shots: FaceBox[][]): FaceDetections {
  const people = shots.flatMap((faces, shot) =>
    faces.map((face, slot) => ({ id: `${shot}-${slot}`, shot, slot, face })),
  )
  return {
    scenes: shots.map((_, id) => ({ id, start: id * 10, end: id * 10 + 10 })),
    tracks: people.map(({ id, shot, slot, face }) => ({
      id,
      samples: framesOf(10, (time) => [swaying(face, time, 3 + slot)]).map(({ time, faces }) => {
        const { x, y, width, height } = faces[0]!
        return [shot * 10 + time, x, y, width, height]
      }),
    })),
    boxes: people.flatMap(({ id, shot, face: { overlay: box } }) =>
      box ? [{ scene: shot, track: id, x: box.x, y: box.y, w: box.width, h: box.height }] : [],
    ),
  }
}
