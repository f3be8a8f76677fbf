import { expect, test } from 'vitest'

import { timedWordsOf } from '../media/speech.ts'
import { askedOf } from '../requests/index.ts'
import { spokenSentencesOf } from './sentences.ts'
import { shorterStoryOf } from './shorter-stories.ts'

const BOAT = [
  'My uncle bought a boat without ever having seen it.',
  'It was a Tuesday, and I think it rained.',
  'He paid for it with the money for our new roof.',
  'The boat came on a lorry, and it had no floor.',
  'So we put it in the garden, and he grows tomatoes in it.',
]

test.each([
  ['leaves out what nobody misses', 'a clip', [0, 2, 3, 4]],
  ['keeps what was asked for', 'a clip about the rain', [0, 1, 3, 4]],
])('a shorter story %s', (_, request, shown) => {
  const [topic] = askedOf(request).wanted
  const sentences = spokenSentencesOf(timedWordsOf(BOAT.join(' '), 0), topic)
  const mostMs = sentences.at(-1)!.endMs * 0.9
  const parts = shorterStoryOf(sentences, { leastMs: 0, bestMs: mostMs, mostMs })!
  expect(parts.flat().map(({ text }) => BOAT.indexOf(text))).toEqual(shown)
})

const PARROT = [
  'My grandfather had a parrot that only ever said good morning.',
  'It said so at breakfast, at lunch and in the middle of the night.',
  'He tried to teach it a song for years.',
  'The vet told him that some birds just never learn.',
  'When my grandfather died, we put the cage into the hall.',
  'And the next day the parrot said good night, and never another word.',
]

test.each([0.6, 0.7, 0.8])('%d of a story ends as all of it does', (share) => {
  const sentences = spokenSentencesOf(timedWordsOf(PARROT.join(' '), 0))
  const mostMs = sentences.at(-1)!.endMs * share
  const parts = shorterStoryOf(sentences, { leastMs: 0, bestMs: mostMs, mostMs })!
  const shown = parts.flat().map(({ text }) => PARROT.indexOf(text))
  expect(shown).toEqual(expect.arrayContaining([0, 5]))
})

const VAN = [
  "Then there's the van, you have to know about the van.",
  'I bought it from a florist in Hull, and it still smells of lilies when it rains.',
  "People get in and go quiet, because they think somebody's died.",
  'One night in Leeds I gave a lift to the support act, a lovely lad called Dominic.',
  "And after ten minutes he says, very softly, I'm so sorry for your loss.",
  'I said thank you, because it was easier.',
  'He sent my wife a card.',
  'She opened it at breakfast, and she said, who exactly have we lost?',
]

test.each([0.4, 0.5, 0.6, 0.7, 0.8])('who “he” is stays in %d of a story', (share) => {
  const sentences = spokenSentencesOf(timedWordsOf(VAN.join(' '), 0))
  const mostMs = sentences.at(-1)!.endMs * share
  const parts = shorterStoryOf(sentences, { leastMs: 0, bestMs: mostMs, mostMs })!
  const shown = parts.flat().map(({ text }) => VAN.indexOf(text))
  expect(shown.includes(3) || !shown.some((at) => at === 4 || at === 6)).toBe(true)
})

const LEANING = {
  'what she ate': [
    [
      'On the second night she ate the shepherd’s beard.',
      'Just pulled it off his face and chewed, and poor Lorenz kept singing with half a chin.',
    ],
    `You want to hear about the goat?
    We had a real goat in the Christmas play, her name was Pepita.
    Pepita was supposed to stand next to the manger and be quiet.
    On the second night she ate the shepherd’s beard.
    Just pulled it off his face and chewed, and poor Lorenz kept singing with half a chin.
    After that we gave her a carrot before every scene.`,
  ],
  'what was built': [
    [
      'The oddest one that ever came in was made of bamboo.',
      'A student had built it for a trip to Portugal.',
    ],
    `I'm Rosalba, I repair bicycles.
    The oddest one that ever came in was made of bamboo.
    A student had built it for a trip to Portugal.
    He got as far as the traffic light.
    We put in a steel fork and he sent me a postcard from Porto.
    The postcard said, the saddle is still terrible.`,
  ],
  'what happened before': [
    ['On the way the van braked for a duck.', 'The cake was four floors after that.'],
    `We had a wedding cake once, five floors.
    The bride was called Jolanda and she wanted real violets on it.
    On the way the van braked for a duck.
    The cake was four floors after that.
    I told them the fifth floor was a surprise for later.
    They laughed so much that they ordered one with four floors for every anniversary.`,
  ],
} satisfies Record<string, [[string, string], string]>

test.each(Object.entries(LEANING))(
  'no shorter story tells of %s without telling that',
  (_, [[needed, leaning], story]) => {
    const said = story.split('\n').map((line) => line.trim())
    const sentences = spokenSentencesOf(timedWordsOf(said.join(' '), 0))
    for (const share of [0.5, 0.6, 0.65, 0.7, 0.75, 0.8]) {
      const mostMs = sentences.at(-1)!.endMs * share
      const parts = shorterStoryOf(sentences, { leastMs: 0, bestMs: mostMs, mostMs })!
      const shown = parts.flat().map(({ text }) => text)
      expect([share, shown.includes(leaning) && !shown.includes(needed)]).toEqual([share, false])
    }
  },
)

const SHOP = [
  "What's next, they ask me.",
  "We're opening a third shop in the old fire station in spring.",
  "And we'll keep the pole, of course we keep the pole.",
  'Every mechanic will come down it in the morning, and Petra has already practised.',
  'She has also already got a sprained ankle.',
]

test.each([0.5, 0.6, 0.7, 0.8])('a question that stays in %d of a story is answered', (share) => {
  const sentences = spokenSentencesOf(timedWordsOf(SHOP.join(' '), 0))
  const mostMs = sentences.at(-1)!.endMs * share
  const length = { leastMs: 0, bestMs: mostMs, mostMs }
  const parts = shorterStoryOf(sentences, length, { staying: [sentences[0]!] })!
  const shown = parts.flat().map(({ text }) => SHOP.indexOf(text))
  expect(shown.slice(0, 2)).toEqual([0, 1])
})
