import type { FaceDetections } from '@kavrix/service-records'

import type { Light } from '../faces/light.ts'
import { medianOf } from '../faces/median.ts'
import { extentOf, type Grade, gradeOf } from './grades.ts'
import type { SoundLevels } from './sound-levels.ts'

const FACECAM = { tallest: 0.25, offCentre: 0.25 }

/** Judges one person in front of the camera; a game's corner camera or a group is no such thing. */
export function framingGradeOf({ tracks, boxes }: FaceDetections): Grade | undefined {
  const [first, ...others] = tracks.toSorted((a, b) => b.samples.length - a.samples.length)
  if (!first || boxes.length > 0) return undefined
  const times = new Set(first.samples.map(([time]) => time))
  const isGroup = others.some(
    ({ samples }) => samples.filter(([time]) => times.has(time)).length > times.size / 2,
  )
  if (isGroup) return undefined
  const usual = (field: 1 | 2 | 3 | 4) => medianOf(first.samples.map((sample) => sample[field]))
  const [left, top, width, height] = [usual(1), usual(2), usual(3), usual(4)]
  const offCentre = Math.abs(left + width / 2 - 0.5)
  if (height < FACECAM.tallest && offCentre > FACECAM.offCentre) return undefined
  const centres = first.samples.map(([, x, , faceWidth]) => x + faceWidth / 2)
  return gradeOf([
    { issue: 'head_cut', extent: extentOf(top, 0.03, -0.03) },
    { issue: 'too_close', extent: extentOf(height, 0.5, 0.9) },
    { issue: 'too_far', extent: extentOf(height, 0.15, 0.04) },
    { issue: 'off_center', extent: extentOf(offCentre, 0.1, 0.4) },
    { issue: 'moving', extent: extentOf(Math.max(...centres) - Math.min(...centres), 0.1, 0.5) },
  ])
}

/** A face in front of a bright window is what "backlit" means; without one only the picture counts. */
export const lightGradeOf = ({ picture, face, burnt }: Light): Grade =>
  gradeOf([
    { issue: 'backlit', extent: face === null ? 0 : extentOf(picture / (face + 0.01), 1.5, 3.5) },
    { issue: 'dark', extent: extentOf(face ?? picture, 0.3, 0.05) },
    { issue: 'overexposed', extent: extentOf(burnt, 0.1, 0.6) },
  ])

export const soundGradeOf = ({ voice, noise, clipped }: SoundLevels): Grade =>
  gradeOf([
    { issue: 'silent', extent: extentOf(voice, -48, -55) },
    { issue: 'clipping', extent: extentOf(clipped, 0.000_2, 0.01) },
    { issue: 'quiet', extent: extentOf(voice, -28, -48) },
    { issue: 'loud', extent: extentOf(voice, -9, -3) },
    { issue: 'noisy', extent: noise === null ? 0 : extentOf(voice - noise, 25, 6) },
  ])
