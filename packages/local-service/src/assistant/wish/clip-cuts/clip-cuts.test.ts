import { expect, test } from 'vitest'

import type { ClipSentence } from '../../../choosing/index.ts'
import { lengthToldIn } from '../../../requests/index.ts'
import { clipCutsIn } from './clip-cuts.ts'
import type { SpokenClip } from './cut-told.ts'

/** What is said in the story of each clip; what stands behind a dash was left out of it. */
const STORIES = {
  slugs: `Now, slugs, everybody asks me about slugs.
    What works is a plank of wood.
    You lay it down wet in the evening, and in the morning they're all underneath.
    Then I carry them over to the far hedge in a bucket.
    He does not, he throws them onto my side.
    That was one time, and it was dark.`,
  sheep: `Then there was the sheep business.
    Donald was taking forty sheep to the market, and somebody hadn't closed the trailer.
    - Halfway across, the first one walks out, looks around, and jumps over the side.
    So there I am, on the radio to the coastguard, saying I've got forty sheep in the water.
    He asked me to repeat that three times.
    Donald said it was the cleanest they'd ever looked, and he got a better price.`,
  bank: `So now we had no money, and I went to the bank.
    He said, Mrs Dekker, this is a hobby.
    I said a hobby doesn't have nine people on the payroll.
    He said, not for long.
    I cried in the car park, and then I got a parking ticket.`,
  dress: `Last one, I promise, it's me, the bride.
    Thank you to my new mother-in-law, who sewed this dress in nine days.
    There's a bit of my mum's curtain in the hem, the yellow one from the kitchen.
    And thank you to the band, who are stuck, so my cousin Owen is going to play.
    Owen knows four songs, and we're going to dance to all of them.
    Now eat your soup.`,
  lunch: `A question about lunch, from Henrik, he's a web developer.
    - Can I deduct my lunch when I eat alone in front of the computer?
    - No, Henrik, I'm sorry, everybody has to eat.
    If you take a client out, then seventy percent of the bill counts.
    And don't write business talk, write new online shop for the bakery.`,
  pension: `My father was a self-employed piano tuner.
    So please start with fifty euros a month, even if it feels silly.
    - At thirty that's worth more than two hundred a month at fifty.
    He'd have told you the same thing, only with a tuning fork in his hand.`,
}

function clipOf(projectId: string, story: string): SpokenClip {
  const sentences = story.split('\n').map((line, at): ClipSentence => {
    const isShown = !line.trim().startsWith('-')
    const text = line.replace(/^[\s-]+/, '')
    const [startMs, endMs] = [at * 5_000, at * 5_000 + 5_000]
    return { text, startMs, endMs, isShown, isThere: isShown, isOpening: at === 0 }
  })
  return { projectId, name: projectId, sentences }
}
const CLIPS = Object.entries(STORIES).map(([name, story]) => clipOf(name, story))

/** The places of the sentences that each clip shows by a message that changes it; "the dress clip" names one. */
function shownBy(message: string, clips = CLIPS): Record<string, number[]> {
  const names = clips.flatMap(({ projectId }) =>
    [...message.matchAll(new RegExp(`(?:the )?${projectId} (?:clip|one)`, 'gi'))].map((each) => ({
      start: each.index,
      end: each.index + each[0].length,
      projectIds: [projectId],
    })),
  )
  const { cuts, isSame } = clipCutsIn(message, clips, names)
  const placesIn = ({ startMs, endMs }: { startMs: number; endMs: number }): number[] =>
    Array.from({ length: (endMs - startMs) / 5_000 }, (_, at) => startMs / 5_000 + at)
  const shown = cuts.map(({ projectId, cut }) => [projectId, cut.parts.flatMap(placesIn)])
  return isSame ? {} : Object.fromEntries(shown)
}

test.each<[string, Record<string, number[]>]>([
  // Where it begins and ends
  ['stop after the bucket', { slugs: [0, 1, 2, 3] }],
  ['last sentence should be the one with the bucket', { slugs: [0, 1, 2, 3] }],
  ['?? start: what works is a plank of wood. end: far hedge in a bucket', { slugs: [1, 2, 3] }],
  ['stop before they start bickering about throwing them on his side', { slugs: [0, 1, 2, 3] }],
  ["no it shuold start with 'i said a hobby doesnt have nine people'", { bank: [2, 3, 4] }],
  ['cut everything after not for long', { bank: [0, 1, 2, 3] }],
  ['From the beginning until the coastguard asks him to repeat it', { sheep: [0, 1, 2, 3, 4] }],
  ["it should stop after my poor Ruth's curtain", { dress: [0, 1, 2] }],
  ['The dress clip should be shorter at the end. Without the band and Owen.', { dress: [0, 1, 2] }],
  [
    'the slugs one: drop the first 2 sentences, start with lay it down wet',
    { slugs: [2, 3, 4, 5] },
  ],
  ['the slugs clip without the last two sentences', { slugs: [0, 1, 2, 3] }],
  // What is in it
  ["in the bank one take out 'a hobby doesnt have nine people'", { bank: [0, 1, 3, 4] }],
  ['the bank one leave out the crying + parking ticket', { bank: [0, 1, 2, 3] }],
  ['aw you cut where they jump over the side, thats the best bit', { sheep: [0, 1, 2, 3, 4, 5] }],
  [
    'Please keep the jumping in and leave out the end with the market price instead.',
    { sheep: [0, 1, 2, 3, 4] },
  ],
  [
    "put 'can i deduct my lunch when i eat alone' and her no back in, drop the bakery bit instead",
    { lunch: [0, 1, 2, 3] },
  ],
  [
    "Could the sentence come in too that says at thirty it's worth more than two hundred?",
    { pension: [0, 1, 2, 3] },
  ],
  ['just use the whole pension one, the full story start to finish', { pension: [0, 1, 2, 3] }],
  // A part of it
  ['the slugs one: only the first half of it', { slugs: [0, 1, 2] }],
  ['the last third of the slugs clip can go', { slugs: [0, 1, 2, 3] }],
  ['the second half of the dress one is enough, without the band', { dress: [4, 5] }],
  // Several clips of one message
  [
    'The slugs clip should end with the bucket, and the bank clip at "not for long".',
    { slugs: [0, 1, 2, 3], bank: [0, 1, 2, 3] },
  ],
  [
    'the slugs one should end with "far hedge in a bucket", and the bank one starts at "i said a hobby"',
    { slugs: [0, 1, 2, 3], bank: [2, 3, 4] },
  ],
  ['the bank one stops at "this is a whole hobby thing"', { bank: [0, 1] }],
  // What one of them lacks was said of the one before it.
  [
    'the slugs one should stop after "far hedge in a bucket". and the bank one after "not for long"',
    { slugs: [0, 1, 2, 3], bank: [0, 1, 2, 3] },
  ],
  [
    'The slugs clip should begin with "What works is a plank", the bank clip with "He said, Mrs Dekker" and the dress clip with "Thank you to my new"',
    { slugs: [1, 2, 3, 4, 5], bank: [1, 2, 3, 4], dress: [1, 2, 3, 4, 5] },
  ],
  [
    'bank one should start at "this is a hobby", and lose the sheep one its kinda boring',
    { bank: [1, 2, 3, 4] },
  ],
])('“%s” makes finished clips show %j', (message, shown) => {
  expect(shownBy(message)).toEqual(shown)
})

test.each([
  'drop the bank one',
  'not in place of the slugs',
  'Two more please, one about the bees and one with the goat curry',
  'one more clip, from the sheep until he repeats it',
  'Will the sentence about the bakery be in the first clip?',
  'start it where the helicopter lands',
  "The bank one stays as it is! It's the slugs that have to go",
  "The upright one of the sheep clip we don't need any more, you can throw that out",
  'so no more Owen? he is with the band',
  'make it 20 seconds',
  'how long is it?',
])('“%s” cuts nothing that is said in a clip', (message) => {
  expect(shownBy(message)).toEqual({})
})

/** A clip that shows the last of three stories of a film, or the middle one */
const CLIMB = [
  `And the one that you still think about?
  That's the night on the north face, in September.
  Two brothers, one with a broken leg, and the fog so thick that the helicopter turned round.
  The younger one was afraid to fall asleep, so we sang.`,
  `What do you sing up there?
  Everything we knew, and then the jingle from the furniture shop.
  At half past six the fog opened, and the sun came up under us.`,
  `Does everybody come home?
  Both of them walk again, and one has a daughter called Veronika.`,
]
function clipOfFilm(shown: number): SpokenClip {
  const clip = clipOf('climb', CLIMB.join('\n'))
  const stories = CLIMB.flatMap((story, at) => story.split('\n').map((_, line) => ({ at, line })))
  const sentences = clip.sentences.map((sentence, place) => {
    const { at, line } = stories[place]!
    const isShown = at === shown
    return { ...sentence, isShown, isThere: isShown, isBeyond: !isShown, isOpening: line === 0 }
  })
  return { ...clip, sentences }
}

test.each([
  [1, 'could it start earlier, with the two brothers and the fog?', [0, 1, 2, 3, 4, 5, 6]],
  [1, 'it should begin where she says it was the night on the north face', [1, 2, 3, 4, 5, 6]],
  [
    1,
    "OK: “That's the night on the north face.” That's the sentence I'd like it to start with",
    [1, 2, 3, 4, 5, 6],
  ],
  [1, 'Can it go on until the daughter called Veronika?', [4, 5, 6, 7, 8]],
  [0, 'It stops too early, can it go on until the sun came up?', [0, 1, 2, 3, 4, 5, 6]],
  [
    1,
    'Nothing should be taken away. Only one sentence more at the end: "Does everybody come home?"',
    [4, 5, 6, 7],
  ],
])('of the story %i, “%s” shows %j, with all that the clip had', (story, message, shown) => {
  expect(shownBy(message, [clipOfFilm(story)])).toEqual({ climb: shown })
})

test('a clip ends with what is named for its end, and loses nothing by how long that may take', () => {
  const message =
    'pension one: cut the tuning fork at the end and put in that at thirty that is worth more than two hundred'
  expect(shownBy(message)).toEqual({ pension: [0, 1, 2] })
  const longer =
    'It should end with the sentence where she said yes, even if it takes half a minute'
  expect(shownBy(longer, [clipOf('goat', GOAT)])).toEqual({ goat: [2, 3, 4, 5] })
})

test('what is said of whole clips cuts none of them', () => {
  const clips = [clipOf('goat', GOAT)]
  const message = 'Take the goat out'
  expect(clipCutsIn(message, clips, [], { isOfClips: () => true }).cuts).toEqual([])
})

const GOAT = `- Now, the goat.
  - Idris had hidden the ring in a sandwich box.
  The goat came out of nowhere and took the whole box.
  He ran down the hill after it.
  He was shouting please.
  - She'd said yes before he got back up.`

test.each([
  ['Can it start with "He ran down the hill"?', [3, 4]],
  ["make it start where he says he'd hidden the ring in a sandwich box", [1, 2, 3, 4]],
  ["can you make it go on a bit longer, till she'd said yes?", [2, 3, 4, 5]],
  ['cut off the first sentence', [3, 4]],
  ['it is missing the last line', [2, 3, 4, 5]],
  ['the last sentence can go', [2, 3]],
  ["so close! it needs one more sentence, the one where she'd said yes", [2, 3, 4, 5]],
  ['it ends too early', [2, 3, 4, 5]],
  ['it starts in the middle, can it start earlier?', [0, 1, 2, 3, 4]],
  ['It only has the end of the goat story, can you put the whole story in?', [0, 1, 2, 3, 4, 5]],
])('“%s” makes the only clip show %j of its story', (message, shown) => {
  expect(shownBy(message, [clipOf('goat', GOAT)])).toEqual({ goat: shown })
})

test.each([
  'the sheep clip needs the first one jumping over the side',
  'put the first one jumping over the side back into the sheep clip',
])('“%s” takes nothing else out of a finished clip, however short it was ordered', (message) => {
  const clips = CLIPS.map((clip) => ({ ...clip, length: lengthToldIn('up to 25 seconds') }))
  expect(shownBy(message, clips)).toEqual({ sheep: [0, 1, 2, 3, 4, 5] })
})
