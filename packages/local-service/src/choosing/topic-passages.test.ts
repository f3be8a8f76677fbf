import { expect, test } from 'vitest'

import type { HeardVideo } from '../media/heard-video.ts'
import type { StoredMedia } from '../media/media-record.ts'
import { type SpokenWord, timedWordsOf } from '../media/speech.ts'
import { askedOf, topicNamed } from '../requests/index.ts'
import {
  saidPassagesOf,
  spokenSentencesOf,
  tellingWordsIn,
  topicSearchIn,
  withWholeRange,
  wordsWithin,
} from './index.ts'

const FILLER = 'It rained a little. We went on along the coast. Then we had some soup. It was late.'
const STORIES = [
  'My dog has a passport, and this is a film about him.',
  'A dog needs no expensive food.',
  'Somebody threw the rubbish over our fence, and the dog ate it.',
  'On the third day the dog found the old lighthouse.',
  'The man who had stolen our car gave it back, because the dog was in it.',
  'From the train you could see the lighthouse for a moment, said the dog.',
]
const WORDS = STORIES.reduce<SpokenWord[]>((told, story) => {
  const from = told.at(-1)?.end ?? 0
  return [...told, ...timedWordsOf(`${story} ${FILLER}`, from + 1_000)]
}, [])
const VIDEO: HeardVideo = {
  source: { mediaId: 'dogs' } as StoredMedia,
  hearing: { kind: 'heard', words: WORDS },
}
const topicIn = (request: string) => askedOf(request).topic!

test.each([
  ['what the dog eats as food', 'needs no expensive food'],
  ['the garbage and the dog', 'threw the rubbish'],
  ['who tried to steal the car of the dog', 'had stolen our car'],
  ['the passport story', 'has a passport'],
  ['the lighthouse at the end', 'From the train'],
  ['the last bit', 'It was late'],
  ['how he ends it', 'From the train'],
  ['how we begin', 'My dog has a passport'],
  ['how the thief starts the car', 'had stolen our car'],
])('in a film about a dog, %s is told where the other words are', (topic, story) => {
  const [best] = topicSearchIn([VIDEO], topicIn(`1 clip about ${topic}`)).passagesBy()
  expect(best!.quote).toContain(story)
})

test('whoever is asked for by name is wanted with what they tell, and not where others speak of them', () => {
  const told = [
    "Good evening, I'm Ivo, and I drove a bus. I slept in it for a year, with a budgie. Rosa found me.",
    "My name is Rosa, and I'm a bit nervous. I came with one suitcase. Now I have my own kitchen.",
    "Thank you Rosa, I'm Petra, I'm the one with the keys. I make toast at night. Everybody talks then.",
    "The winner is Ivo! Ivo gives it to Rosa's kitchen, and Rosa doesn't want it. So we draw again, Rosa.",
  ]
  const words = told.reduce<SpokenWord[]>(
    (all, story) => [...all, ...timedWordsOf(story, (all.at(-1)?.end ?? 0) + 1_500)],
    [],
  )
  const video: HeardVideo = { ...VIDEO, hearing: { kind: 'heard', words } }
  const toldBy = ['Ivo', "Rosa's story", 'Petra'].map((name) => {
    const [best] = topicSearchIn([video], topicNamed(name)).passagesBy()
    return wordsWithin(words, best!.around)
      .map(({ text }) => text)
      .join(' ')
  })
  expect(toldBy).toEqual(told.slice(0, 3))
})

test('a welcome that names what is told later is no story about it', () => {
  const stories = [
    "Good evening, everybody, and thank you for coming. I'm Ada, and there's tea at the back. Tonight I'll tell you about customers, because every customer has a story.",
    'A man rang me once because his shoe squeaked. It was his knee. He was the third customer that week.',
    'This hammer cost me two euros. The steel is better than anything you can buy today.',
    'Glue looks lovely for a year. Then the water gets under it, and you have to sew it again.',
  ]
  const words = stories.reduce<SpokenWord[]>(
    (all, story) => [...all, ...timedWordsOf(story, (all.at(-1)?.end ?? 0) + 1_500)],
    [],
  )
  const video: HeardVideo = { ...VIDEO, hearing: { kind: 'heard', words } }
  const [best] = topicSearchIn([video], topicNamed('a customer story')).passagesBy()
  expect(best!.quote).toContain('third customer')
})

test('words alone settle what one place says, or as many as are wanted, and nothing that is unsaid', () => {
  const isSettled = (request: string, count: number) =>
    saidPassagesOf([VIDEO], topicIn(request), count) !== undefined
  expect(isSettled('1 clip about the rubbish', 1)).toBe(true)
  // A welcome names what is told later.
  expect(isSettled('1 clip about the passport', 1)).toBe(false)
  expect(isSettled('1 clip about the lighthouse', 1)).toBe(false)
  expect(isSettled('2 clips about the lighthouse', 2)).toBe(true)
  expect(isSettled('1 clip about the wedding of the dog', 1)).toBe(false)
})

test('a story that means far more of a topic than any other is surely meant, though it names nothing of it', () => {
  const search = topicSearchIn([VIDEO], topicIn('1 clip about parenthood'))
  const sentences = spokenSentencesOf(WORDS).length
  const likenessesOf = (second: number): number[] =>
    Array.from({ length: sentences }, (_, at) => (at === 0 ? 6 : at === sentences - 1 ? second : 0))
  const isSure = (second: number) =>
    search.passagesBy({ likenesses: [likenessesOf(second)] })[0]!.isSure
  expect([isSure(0.5), isSure(5)]).toEqual([true, false])
})

test('a story that only names something in passing is not the one about it', () => {
  const stories = [
    [
      'My uncle had a parrot.',
      'It was green.',
      'It was loud.',
      'It flew off in a thunderstorm.',
      'It came back.',
    ],
    [
      'The sky went black.',
      'My hair stood up.',
      'We ran down to the lake.',
      'Then it was over.',
      'We sang.',
    ],
  ]
  const words = stories.flatMap((lines, story) =>
    lines.flatMap((line, at) => timedWordsOf(line, (story * 5 + at) * 4_000 + story * 6_000)),
  )
  const video: HeardVideo = { ...VIDEO, hearing: { kind: 'heard', words } }
  const search = topicSearchIn([video], topicIn('1 clip about the thunderstorm'))
  const bestBeside = (others: number) =>
    search.passagesBy({ likenesses: [[others, others, others, 6, others, 2, 2, 2, 2, 2]] })[0]!
      .startMs < 20_000
  expect([bestBeside(-2), bestBeside(0)]).toEqual([false, true])
})

test.each([
  ['dog food', ['food']],
  ['dog hotels', ['hotel']],
  ['dogs', ['dog']],
])('who wants nothing about %s has nothing against the rest', (topic, stems) => {
  const [unwanted] = askedOf(`3 clips, nothing about ${topic}`).barred
  expect(tellingWordsIn([WORDS]).barred(unwanted!).stems).toEqual(stems)
})

test('what belongs to a passage ends where its teller takes a breath', () => {
  const lines = [
    'We had soup.',
    'The dog ate it.',
    'I was angry.',
    'Then came the storm.',
    'It rained.',
  ]
  const breathBefore = [0, 0, 0, 1_500, 1_500]
  let at = 0
  const words = lines.flatMap((text, place) => {
    const said = timedWordsOf(text, at + 100 + breathBefore[place]!)
    at = said.at(-1)!.end
    return said
  })
  const video: HeardVideo = { ...VIDEO, hearing: { kind: 'heard', words } }
  const [passage] = topicSearchIn([video], topicIn('1 clip about the storm')).passagesBy()
  expect(passage!.around).toMatchObject({ startMs: passage!.startMs, endMs: passage!.endMs })
})

test.each([
  ['the food and the rubbish', 1, 2],
  ['from the passport to when somebody threw the rubbish', 0, 2],
  ['the passport and the train', 5, 5],
])('%s is told from story %i to story %i', (topic, first, last) => {
  const wanted = topicNamed(topic)
  const [passage] = topicSearchIn([VIDEO], wanted).passagesBy()
  const { around } = withWholeRange([VIDEO], wanted, passage!)
  const said = wordsWithin(WORDS, around).map(({ text }) => text)
  const tells = STORIES.map((story) => said.join(' ').includes(story))
  expect([tells.indexOf(true), tells.lastIndexOf(true)]).toEqual([first, last])
})
