import { expect, test } from 'vitest'

import { interestOf, likenessesOf, meaningsOf, openingsOf } from './index.ts'
import { createParting } from './pieces.ts'

test('a text is put together from its likeliest pieces, and what nobody knows is one of them', () => {
  const vocabulary = [
    ['�', 0],
    ['▁', -4],
    ['▁bread', -6],
    ['▁br', -5],
    ['ead', -5],
    ['s', -3],
    ['▁is', -3],
  ] as const
  expect(createParting(vocabulary)('breads  is 麵包')).toEqual([2, 5, 6, 1, 0])
})

test('a story is known by what it tells, in other words than the topic', async () => {
  const talk = [
    'I got up at five, and the kitchen was cold.',
    'The dough had risen over the edge of the bowl.',
    'That year I owed the bank nine thousand euros.',
    'Every month the rent took half of what I earned.',
    'Then my sister lent me what was missing.',
    'In summer we swam in the lake behind the church.',
    'The water was so clear that you could count the fish.',
  ]
  const topics = ['money', 'swimming']
  const [money, swimming, ...sentences] = await meaningsOf([...topics, ...talk])
  const bestFor = (topic: Float32Array) => {
    const likenesses = likenessesOf(sentences, [topic])
    return likenesses.indexOf(Math.max(...likenesses))
  }
  expect([2, 3, 4]).toContain(bestFor(money!))
  expect([5, 6]).toContain(bestFor(swimming!))
})

test('a talk that two threads share keeps the order of its sentences', async () => {
  const talk = Array.from({ length: 400 }, (_, at) =>
    at === 10 ? 'Money' : at === 390 ? 'Fish' : 'So',
  )
  const [money, fish, ...sentences] = await meaningsOf(['money', 'fish', ...talk])
  const placesOf = (topic: Float32Array) =>
    sentences.flatMap((sentence, at) =>
      sentence.every((value, i) => Math.abs(value - topic[i]!) < 1e-3) ? at : [],
    )
  expect([money!, fish!].map(placesOf)).toEqual([[10], [390]])
})

test('where a story begins is told by how its sentence begins and what stands beside it', () => {
  const stories = [
    [
      'In 2019 the big oven caught fire.',
      'It was the Saturday before Christmas.',
      'Nobody shouted.',
    ],
    [
      'People ask me why a loaf costs four fifty.',
      'Well, flour has doubled.',
      'I keep thirty pence.',
    ],
    ['Now, the starter is called Brenda.', 'She lives in a bucket by the back door.'],
  ]
  const odds = openingsOf(stories.flat())
  const first = [3, 6]
  const others = odds.filter((_, at) => at > 0 && !first.includes(at))
  expect(Math.min(...first.map((at) => odds[at]!))).toBeGreaterThan(Math.max(...others))
})

test('viewers stay for what happened to somebody, and not for a greeting or a notice', () => {
  const greeting = 'Hello everybody, this is the second session, and today we have forty minutes.'
  const notice = "I'll send you the list on Monday, and there are questions at the end."
  const story =
    "My father said nothing, he just looked at me, and then he told her that he'd lost it."
  expect(interestOf(story)).toBeGreaterThan(Math.max(interestOf(greeting), interestOf(notice)))
})
