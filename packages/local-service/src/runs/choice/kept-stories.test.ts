import { expect, test } from 'vitest'

import { wordsWithin } from '../../choosing/index.ts'
import type { HeardVideo } from '../../media/heard-video.ts'
import type { StoredMedia } from '../../media/media-record.ts'
import { timedWordsOf } from '../../media/speech.ts'
import type { Brief } from '../brief.ts'
import { filmFor } from '../film/run-film.ts'
import type { Shown, ShownClip } from '../record/changed-clips.ts'
import { takenOf } from '../record/taken.ts'
import { momentsFor } from './moments.ts'

const STORY = [
  'Our cat came on board one morning and sat down on the bridge.',
  'We took the cat back to the mainland, and the next day there he was again.',
  'At Christmas he got into the kitchen and ate a whole salmon.',
  'He was sick on the charts, and nobody could read the harbour any more.',
  'The company wrote that animals have to stay on the car deck.',
  'So we gave him a number, and from then on he was one of the crew.',
]
const words = timedWordsOf(STORY.join(' '), 1_000)
const source = {
  fileName: 'talk.mp4',
  mediaId: 'talk',
  name: 'Ferry',
  durationMs: words.at(-1)!.end + 1_000,
} as StoredMedia
const TALK: HeardVideo = { source, hearing: { kind: 'heard', words } }
const PART = { mediaId: 'talk', startMs: 900, endMs: words.at(-1)!.end + 100 }

/** What is said in a clip after a change: in one of the whole story, unless others are told */
function saidAfter(change: string, clip: Partial<ShownClip> = { isAsLong: true }): string[] {
  const shown: Shown = { clips: [{ parts: [PART], request: '1 clip', ...clip }] }
  const brief = { goal: 'CLIPS', request: `1 clip\n${change}`, outputs: 1 } as Brief
  const moments = momentsFor(brief, filmFor(brief, [TALK], { shown }))
  const parts = moments.flatMap((moment) => [moment, ...(moment.sequels ?? [])]).map(takenOf)
  const said = parts.flatMap((part) => wordsWithin(words, part)).map(({ text }) => text)
  return STORY.filter((sentence) => said.join(' ').includes(sentence))
}

test.each([
  ['Without “the salmon”', [0, 1, 4, 5]],
  ["Without “the cat's salmon”", [0, 1, 4, 5]],
  ['Without “the company”', [0, 1, 2, 3]],
  ['Without “the dog”', [0, 1, 2, 3, 4, 5]],
])('%s leaves the rest of a finished clip in it', (change, left) => {
  expect(saidAfter(change)).toEqual(left.map((at) => STORY[at]))
})

test('a clip loses nothing to what its own request or that for others refused, and what that has left out stays out', () => {
  const change = 'Without “the salmon”'
  const request = `1 clip\n${change}`
  expect(saidAfter(change, { request, isAsLong: true })).toEqual(STORY)
  // It was left as it is when that was refused of others.
  expect(saidAfter(change, { ordered: request, isAsLong: true })).toEqual(STORY)
  const [from, to] = ['At', 'The'].map((text) => words.find((word) => word.text === text)!.start)
  const parts = [
    { ...PART, endMs: from! - 50 },
    { ...PART, startMs: to! - 50 },
  ]
  const left = [0, 1, 4, 5].map((at) => STORY[at])
  expect(saidAfter(change, { request, isAsLong: true, parts })).toEqual(left)
})

test('what somebody has cut out of a clip comes back into none that gets shorter', () => {
  const [first, last] = ['bridge.', 'At'].map((text) => words.find((word) => word.text === text)!)
  const chosen = { mediaId: 'talk', isExact: true as const }
  const parts = [
    { ...chosen, startMs: PART.startMs, endMs: first!.end + 50 },
    { ...chosen, startMs: last!.start - 50, endMs: PART.endMs, isCut: true as const },
  ]
  const said = [20, 15, 10, 6].map((seconds) =>
    saidAfter(`Lasting: about ${seconds} seconds`, { parts }),
  )
  expect(said.every((sentences) => sentences.length > 0)).toBe(true)
  expect(said.flat()).not.toContain(STORY[1])
})
