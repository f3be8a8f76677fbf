import { expect, test } from 'vitest'

import { timedWordsOf } from '../media/speech.ts'
import { framingGradeOf, lightGradeOf, soundGradeOf } from './recording.ts'
import { soundLevelsOf } from './sound-levels.ts'
import { tellingOf } from './telling.ts'

const RATE = 16_000
const WORDS = [{ text: 'Hello', start: 1_000, end: 2_000 }]

/** Three seconds, of which the middle one is spoken. */
const soundOf = (voice: number, noise: number) =>
  Int16Array.from({ length: 3 * RATE }, (_, at) => {
    const level = at >= RATE && at < 2 * RATE ? voice : noise
    return Math.max(-1, Math.min(1, level * Math.sin(at / 5))) * 32_767
  })

test.each([
  ['a clear voice', 0.2, 0.001, undefined],
  ['a voice over noise', 0.1, 0.05, 'noisy'],
  ['a voice from far away', 0.01, 0.0001, 'quiet'],
  ['a voice beyond the limit', 3, 0.001, 'clipping'],
  ['next to nothing', 0.0005, 0.0001, 'silent'],
])('%s', (_, voice, noise, issue) => {
  const { score, ...grade } = soundGradeOf(soundLevelsOf(soundOf(voice, noise), WORDS, 0)!)
  expect(grade.issue).toBe(issue)
  expect(score >= 75).toBe(issue === undefined)
})

test('nothing is said of a sound in which nobody speaks', () => {
  expect(soundLevelsOf(soundOf(0.2, 0.1), [], 0)).toBeUndefined()
})

test.each([
  [{ picture: 0.5, face: 0.5, burnt: 0 }, undefined],
  [{ picture: 0.6, face: 0.15, burnt: 0.1 }, 'backlit'],
  [{ picture: 0.08, face: null, burnt: 0 }, 'dark'],
  [{ picture: 0.9, face: 0.9, burnt: 0.7 }, 'overexposed'],
])('light of %o', (light, issue) => expect(lightGradeOf(light).issue).toBe(issue))

const tracksOf = (...faces: [x: number, y: number, width: number, height: number][]) =>
  faces.map((face, id) => ({
    id,
    samples: Array.from({ length: 8 }, (_, look): [number, number, number, number, number] => [
      look / 4,
      ...face,
    ]),
  }))

test.each([
  ['a face in the middle', tracksOf([0.4, 0.2, 0.2, 0.35]), { score: 100 }],
  ['a face beside it', tracksOf([0.05, 0.2, 0.2, 0.35]), { issue: 'off_center' }],
  ['a small face', tracksOf([0.48, 0.4, 0.04, 0.07]), { issue: 'too_far' }],
  ['a gamer in the corner', tracksOf([0.02, 0.8, 0.08, 0.14]), undefined],
  ['two people', tracksOf([0.1, 0.2, 0.2, 0.35], [0.7, 0.2, 0.2, 0.35]), undefined],
  ['nobody', [], undefined],
])('framing of %s', (_, tracks, grade) => {
  const found = framingGradeOf({ face_fps: 4, scenes: [], tracks, boxes: [] })
  if (grade) expect(found).toMatchObject(grade)
  else expect(found).toBeUndefined()
})

test('what is said shows how a clip opens and tells', () => {
  const strong = tellingOf(timedWordsOf('Did you know 90% of people fail? Here is why.', 100), 0)
  expect(strong).toMatchObject({ hook: { score: 95, issues: [] }, script: { score: 100 } })
  const late = tellingOf(timedWordsOf('Hello there. We went home.', 1_200), 0)
  expect(late).toMatchObject({
    hook: { score: 35, issues: ['slow', 'opener'] },
    script: { score: 60, toFix: ['tension', 'concrete'] },
  })
  expect(tellingOf([], 0)).toEqual({})
})
