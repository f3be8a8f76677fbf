import type { FoundFace } from '@kavrix/face-detector/node'
import type { FaceDetections } from '@kavrix/service-records'

type Samples = FaceDetections['tracks'][number]['samples']
type Person = { samples: Samples; times: Set<number>; left: number; right: number }

/** So many widths of a face may lie between places of one person that nobody saw them go. */
const LONGEST_STRIDE = 2

/** Each face goes on the track that was last seen nearest to it, and only one face on each. */
function followed(looks: readonly { time: number; faces: readonly FoundFace[] }[]): Samples[] {
  const tracks: Samples[] = []
  for (const { time, faces } of looks) {
    const steps = faces
      .flatMap((face) =>
        tracks.map((track) => {
          const [, x, y] = track.at(-1)!
          const [across, down] = [Math.abs(face.x - x), Math.abs(face.y - y)]
          return { face, track, length: Math.max(across / face.width, down / face.height) }
        }),
      )
      .filter(({ length }) => length < 1)
      .toSorted((one, other) => one.length - other.length)
    const left = new Set(faces)
    for (const { face, track } of steps) {
      if (track.at(-1)![0] === time || !left.delete(face)) continue
      track.push([time, face.x, face.y, face.width, face.height])
    }
    for (const { x, y, width, height } of left) tracks.push([[time, x, y, width, height]])
  }
  return tracks
}

/**
 * Where each person of a shot is seen. In a long video somebody who moves is lost between two
 * looks and found elsewhere: tracks close by that never show two faces at once are one person.
 */
export function tracksOf(looks: Parameters<typeof followed>[0]): Samples[] {
  const people: Person[] = []
  for (const samples of followed(looks)) {
    const places = samples.map(([, x]) => x)
    const [left, right] = [Math.min(...places), Math.max(...places)]
    const stride = LONGEST_STRIDE * samples[0]![3]
    const known = people.find(
      (person) =>
        left - person.right < stride &&
        person.left - right < stride &&
        !samples.some(([time]) => person.times.has(time)),
    )
    const person = known ?? { samples: [], times: new Set(), left, right }
    if (!known) people.push(person)
    person.left = Math.min(person.left, left)
    person.right = Math.max(person.right, right)
    for (const sample of samples) {
      person.samples.push(sample)
      person.times.add(sample[0])
    }
  }
  return people.map(({ samples }) => samples.toSorted(([one], [other]) => one - other))
}
