import { expect, test } from 'vitest'

import { filmWordOf, filmWordsIn } from '../../../film-names/film-words.ts'
import { clipsThat, type ToldStory } from '../../../runs/brief.ts'
import type { Facts } from '../facts.ts'
import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import { withText } from '../text-wish.ts'
import type { Wish } from '../wish.ts'
import { type NewClip, newClipsIn } from './films-of-new.ts'

const WORDS = { A: filmWordOf('film'), B: filmWordOf('other') }
const { made, facts } = finishedClips(BAKERS)
/** Of the stories that no clip shows, each of these films tells some. */
const FACTS: Facts = {
  ...facts,
  mediaIds: ['film', 'other'],
  filmsIn: (id) => [id === 'ring' ? WORDS.A : WORDS.B],
  storiesTold: () =>
    facts.storiesTold().map((story, at) => ({ ...story, mediaId: at < 2 ? 'film' : 'other' })),
}

const said = (text: string): string =>
  text.replaceAll(/\b[AB]\b/g, (name) => WORDS[name as keyof typeof WORDS])

/** The film of a new clip: the one in which it is told, or else the one that it names */
function filmOf({ told }: NewClip): string | undefined {
  const [word] = told.mediaId ? [filmWordOf(told.mediaId)] : filmWordsIn(told.topics!.join())
  return word
}

/** A plan as it is shown: somebody has looked for a story for each new clip. */
function shownAs(plan: Wish): Wish {
  if (plan.isDone) return plan
  const left = FACTS.storiesTold()
  const shows = newClipsIn(plan).flatMap((clip): ToldStory[] => {
    if (clip.told.mediaId) return [clip.told]
    const film = filmOf(clip) ?? WORDS.A
    const at = left.findIndex(({ mediaId }) => filmWordOf(mediaId) === film)
    return left.splice(at, 1).map((story) => ({ ...clip.told, ...story, title: 'A story' }))
  })
  return { ...plan, shows, open: undefined, latest: undefined }
}

/** The films of the new clips, and which of those that are there a plan touches */
function planAfter(messages: string[], there: Wish): string {
  const plan = messages.reduce((wish, text) => withText(shownAs(wish), said(text), FACTS), there)
  if (plan.isDone) return ''
  const films = newClipsIn(plan).map(
    (clip) => Object.entries(WORDS).find(([, word]) => word === filmOf(clip))?.[0] ?? '?',
  )
  const touched = [...clipsThat(plan, 'changed'), ...clipsThat(plan, 'replaced')]
  return [...films.toSorted(), ...touched].join(' ')
}

test.each([
  [['one more about B, and the ring one in square too'], 'B ring'],
  [['the ring one wide, and a new one about A'], 'A ring'],
  [['replace the ring one with one about B'], 'B ring'],
  [['2 about A and 2 about B, something touching'], 'A A B B'],
  [['two more, one of them about B and one of them about A'], 'A B'],
  [['two more about A please, and about B just the one with the trumpet'], 'A A B'],
  [['now 3 more, square ones: two funny ones about A and one about B'], 'A A B'],
  [['one more about A', 'no, about B'], 'B'],
  [['one more about A', "that's about A, i said B"], 'B'],
  [['one more about A', 'the new one should be about B'], 'B'],
  [['one more about A', 'not about A please'], 'B'],
  [['one more about A', 'and one about B too'], 'A B'],
  [['one more about A, and the ring one square', 'no, about B'], 'B ring'],
  [['one more about B', 'the ring one square too'], 'B ring'],
  [['replace the ring one'], 'A ring'],
  [['something funnier for the roof'], 'B roof'],
  [['two others please, these are dull'], 'A B ring roof'],
  [['replace the ring one, and one more about A'], 'A A ring'],
  [['could I have another one about B instead? The first one is perfect.'], 'B roof'],
  [['the B ones are dull, get me others'], 'B B roof'],
])('after %j there are new clips of just these films: %s', (messages, plan) => {
  expect(planAfter(messages, made)).toBe(plan)
})

test.each([
  [['3 clips about B'], 'B B B'],
  [['one about A and one about B, funny'], 'A B'],
  [['3 about A, 1 about B'], 'A A A B'],
  [['I need 4 clips, please: 2 about A and 2 about B'], 'A A B B'],
  [['3 clips', '2 about A and 2 about B, square'], 'A A B B'],
  [
    ['6 clips', 'I wanted 4. 2 about A and 2 about B: one wide, one square, one wide, one square'],
    'A A B B',
  ],
  [['2 clips about A', 'i meant B'], 'B B'],
  [
    [
      'It was the first evening about A. Two clips about A and two about B, about B the oven and one of your choice, and about A the van and the stars',
    ],
    'A A B B',
  ],
  [['2 about A and 2 about B, the trumpet has to be one of them'], 'A A B B'],
  [['2 clips about A and 2 about B, one about B should be funny'], 'A A B B'],
  [
    ['3 clips about A', "no, 2 about A and 2 about B. That's three about A and none about B"],
    'A A B B',
  ],
  [['2 clips about A', 'no, one about A and one about B'], 'A B'],
  // What stays is of the film that it was of.
  [
    [
      'the painted van and the Christmas stars of A',
      "the stars are too sad. Isn't there one with a trumpet, in B? Take that one instead",
    ],
    'A B',
  ],
])('so has a first plan after %j: %s', (messages, plan) => {
  expect(planAfter(messages, { request: '', links: [] })).toBe(plan)
})

test('something else from a film comes for the clip that was spoken of, and for no other one', () => {
  const ofOne: Facts = { ...FACTS, filmsIn: () => [WORDS.B] }
  const text = said(
    "The roof doesn't make me laugh any more. Please something else about B for it.",
  )
  expect(clipsThat(withText(made, text, ofOne), 'replaced')).toEqual(['roof'])
})

test('what clips of a film are to be like holds for each of them', () => {
  const { request } = withText(
    { request: '', links: [] },
    said('one about A and one about B, funny'),
    FACTS,
  )
  for (const word of Object.values(WORDS)) expect(request).toContain(`funny ones about ${word}`)
})

test('what somebody needs the clips of films for is no topic of theirs', () => {
  const text = said(
    "I'm making a newsletter about old trades. Can you give me one about A and one about B?",
  )
  const plan = withText({ request: '', links: [] }, text, FACTS)
  expect(newClipsIn(plan).map(({ told }) => told.topics)).toEqual([[WORDS.A], [WORDS.B]])
})

test('a message that only speaks of a film orders no clip of it', () => {
  for (const text of ['how long is A?', 'why is B left out?'])
    expect(planAfter([text], made)).toBe('')
})
