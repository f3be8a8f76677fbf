import { expect, test } from 'vitest'

import { timedWordsOf } from '../media/speech.ts'
import { spokenMomentsOf, spokenSentencesOf } from './index.ts'

type Line = { text: string; isOfAsker?: boolean }

const asked = (text: string): Line => ({ text, isOfAsker: true })

function spoken(lines: Line[], pauseMs: number) {
  let at = 0
  return lines.flatMap(({ text, ...line }) => {
    const words = timedWordsOf(text, at + pauseMs).map((word) => ({ ...word, ...line }))
    at = words.at(-1)!.end
    return words
  })
}

const openingsIn = (words: ReturnType<typeof spoken>): string[] =>
  spokenSentencesOf(words).flatMap(({ text, opening }) => (opening > 0 ? text : []))

test('in a lively interview a story begins with each question, but not where somebody only asks on', () => {
  const lines = [
    asked('What is the strangest thing anybody brought in?'),
    { text: 'A tandem that had been sawn in half.' },
    { text: 'I welded it back together, and I told them to collect it together.' },
    asked('And did they?'),
    { text: 'They did.' },
    { text: 'The next morning they had coffee here for two hours.' },
    asked('Wonderful!'),
    asked('What is next for the shop?'),
    { text: 'In May we start a repair evening.' },
    { text: 'Everybody brings a bike and a sandwich, and it costs nothing.' },
  ]
  expect(openingsIn(spoken(lines, 100))).toEqual([lines[0]!.text, lines[7]!.text])
})

test('clips of one voice that never pauses are whole stories all the same', () => {
  const stories = [
    [
      'Let us begin with puppies.',
      'A puppy should stay with its mother for at least eight weeks, and you should see her.',
      'If there is always an excuse, walk away, because they want your money and not a happy dog.',
    ],
    [
      'The second thing is barking.',
      'My own dog barked at the postman every day for a year, and he was very proud of it.',
      'So I gave the postman a bag of cheese, and it was over on the third day.',
    ],
    [
      'What about holidays?',
      'I once drove to Portugal with three dogs in a tiny car, and one of them was sick.',
      'Since then they stay at the farm of my sister, and they hardly notice that I am gone.',
    ],
  ]
  const words = spoken(
    stories.flat().map((text) => ({ text })),
    300,
  )
  const openings = stories.map(([first]) => first)
  expect(openingsIn(words)).toEqual(openings)
  const speech = { words, durationMs: words.at(-1)!.end }
  const begun = spokenMomentsOf(speech, 3).map(
    ({ startMs }) => spokenSentencesOf(words).find((sentence) => sentence.endMs > startMs)!.text,
  )
  expect(begun).toEqual(openings)
})

test('the stories of an even teller are parted by the longer pauses, whatever they begin with', () => {
  const stories = [
    [
      'We bought the camper from a man who was crying.',
      'It leaked on the first night, right over my pillow, and my brother mended it with a frying pan.',
      'It leaked again in Norway, and by then we had stopped counting the buckets.',
      'The roof is dry now, but it still smells of fish when the sun comes out.',
    ],
    [
      'So, the mountains.',
      'First night, rain.',
      'On the second one the tent flew away, and we slept in a bus stop with two goats.',
      'And then the clouds opened, and you could see all the way down to the sea.',
    ],
    [
      'My knee had hurt since Tuesday.',
      'The doctor in the village looked after cows mostly, and he told me that right away.',
      'He gave me an ointment for udders, and I have never used anything else since.',
      'I order it by the bucket, and my neighbour thinks that I keep a cow.',
    ],
    [
      "This is Nils, and I've asked Nils and his dad if I may tell you this, and he said yes, if I do it well.",
      'Nils did not want to see any mountains at all.',
      'He sat on the roof of the camper with a comic, and he said that he could see them from there.',
      'On the last day he was the first one up, and he has a map over his bed now.',
    ],
    [
      "Right, that's me, there's soup in the kitchen and there are postcards on the piano.",
      'And if anybody finds a sandal, walk away.',
    ],
  ]
  let at = 0
  const words = stories.flatMap((story) =>
    story.flatMap((text, place) => {
      const said = timedWordsOf(text, at + (place === 0 ? 1_000 : 450 + 40 * place))
      at = said.at(-1)!.end
      return said
    }),
  )
  expect(openingsIn(words)).toEqual(stories.map(([first]) => first))
})
