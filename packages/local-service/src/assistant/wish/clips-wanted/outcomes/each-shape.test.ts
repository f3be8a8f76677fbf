/*
 * Runs sample messages through the wish functions and checks which new clips they bring, about
 * which story and in which shape. The finished clips are faked so that ring and roof exist both
 * upright and wide. Plans are flattened into strings such as "van 9:16, van 16:9", so that each
 * row can state its result in words. Messages are tried beside finished clips, and on an empty
 * wish where nothing is made yet.
 */
import { expect, test } from 'vitest'

import type { Results } from '../../facts.ts'
import { BAKERS, BAKERS_AND_MORE, finishedClips } from '../../testing/finished-clips.ts'
import { withText } from '../../text-wish.ts'
import type { Wish } from '../../wish.ts'
import { wishOfClips } from '../clips-wanted.ts'
import { wishOfFirstClips } from '../first-clips.ts'

const { ring, roof } = BAKERS
const { made, facts } = finishedClips({ ring, 'wide ring': ring, roof, 'wide roof': roof })
/**
 * The shape follows from the id alone: "wide ring" counts as 16:9 and "ring" as 9:16.
 */
const resultsOf = (ids: string[]): Results => {
  const results = facts.resultsOf(ids)
  return { ...results, shapes: ids.map((id) => (id.includes('wide') ? '16:9' : '9:16')) }
}
const FACTS = {
  ...facts,
  resultsOf,
  // A wide id is looked up without its prefix, so both versions of a clip give the same parts.
  partsOf: (id: string) => facts.partsOf(id.replace('wide ', '')),
}
const THERE: Wish = { ...made, results: resultsOf(made.made!) }

/**
 * Names go by position in storiesTold(), so this order has to match the order of the stories
 * there.
 */
const STORIES = ['van', 'stars', 'oven', 'trumpet']
const storyAt = (startMs: number): string =>
  STORIES[facts.storiesTold().findIndex((story) => story.startMs === startMs)]!

/** The new clips of a plan, by their stories and their shapes; a ditto shows the same as the one before it */
function newIn({ clips = [], shows = [], aspect }: Wish): string {
  // Only a new clip that is no ditto takes the next story from this list. Once it is used up, a
  // clip reads "any".
  const told = shows.map(({ startMs }) => storyAt(startMs))
  return clips
    .filter(({ becomes }) => becomes === 'new')
    .map((clip) => `${clip.isAgain ? 'ditto' : (told.shift() ?? 'any')} ${clip.aspect ?? aspect}`)
    .join(', ')
}

/**
 * Each text is applied to the wish that the one before it left, with its latest message cleared.
 */
const after = (wish: Wish, texts: string[]): Wish =>
  texts.reduce(
    (earlier, text) => wishOfClips({ ...earlier, latest: undefined }, text, FACTS)!,
    wish,
  )

test.each([
  [['one more about the van, both formats'], 'van 9:16, van 16:9'],
  [['and the one about the trumpet, same deal'], 'trumpet 9:16, trumpet 16:9'],
  [['one more about the van, for tiktok and once for youtube'], 'van 9:16, van 16:9'],
  [['one more about the van, just for youtube'], 'van 16:9'],
  [['one more about the van'], 'van 9:16'],
  [['one more about the van', 'in both formats'], 'van 9:16, van 16:9'],
  [['one more about the van', 'the van also wide please'], 'van 9:16, van 16:9'],
])('beside finished clips in two shapes, %j makes %s', (texts, news) => {
  expect(newIn(after(THERE, texts))).toBe(news)
})

// The second clip may repeat the story's name or be a ditto: "van 9:16, ditto 16:9" passes, "van
// 9:16, oven 16:9" does not.
test('what takes the place of a story is one story in both formats', () => {
  const next = after(THERE, ['replace the ring one by another story. both versions'])
  expect(newIn(next)).toMatch(/^(\w+) 9:16, (?:\1|ditto) 16:9$/)
})

test.each([
  ["The goat one is our favourite. We'd like it in all formats.", ['goat']],
  ['the goat in all formats, the van shorter', ['goat']],
  ['all formats please', ['ring', 'roof', 'goat', 'van']],
])('“%s” brings %j in the others, too', (text, ids) => {
  // Clips that stand beside no finished one drop out of the list. Each expected id then comes
  // twice, once for each further shape.
  const all = finishedClips(BAKERS_AND_MORE)
  const { clips = [] } = withText(all.made, text, all.facts)
  const beside = clips.flatMap(({ isBeside, projectId }) => (isBeside && projectId) || [])
  expect(beside).toEqual(ids.flatMap((id) => [id, id]))
})

const NONE: Wish = { request: '', links: [] }

test.each([
  [
    ['the van and the trumpet, each once for reels and once for youtube'],
    'van 9:16, van 16:9, trumpet 9:16, trumpet 16:9',
  ],
  [['3 clips, both formats'], 'any 9:16, ditto 16:9, any 9:16, ditto 16:9, any 9:16, ditto 16:9'],
  [['the van and the trumpet', 'the van in both formats'], 'van 9:16, van 16:9, trumpet 9:16'],
  [
    ['the van and the trumpet', 'youtube versions too, so 4 in total'],
    'van 9:16, van 16:9, trumpet 9:16, trumpet 16:9',
  ],
  [
    ['the van and the trumpet, upright and wide', 'the oven instead of the van'],
    'oven 9:16, oven 16:9, trumpet 9:16, trumpet 16:9',
  ],
  [['a wide one about the van and an upright one about the trumpet'], 'van 16:9, trumpet 9:16'],
])('before there are any clips, %j makes %s', ([first, ...others], news) => {
  // Only the first text goes through wishOfFirstClips. Both sides are sorted, so the order of
  // clips is free, but repeats still count: "3 clips, both formats" needs three of "any 9:16".
  const plan = after(wishOfFirstClips(NONE, first!, FACTS)!, others)
  expect(newIn(plan).split(', ').toSorted()).toEqual(news.split(', ').toSorted())
})
