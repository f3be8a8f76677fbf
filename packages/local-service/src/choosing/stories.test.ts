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
