import { expect, test } from 'vitest'

import { likenessTo, tasteFor } from './liked.ts'

/** How funny, sad and touching each sentence of a story is, and how much viewers like what it tells */
type Story = { kinds: [number, number, number][]; interest: number }

const JOKES: Story = { kinds: Array.from({ length: 4 }, () => [1, 0, 0]), interest: 0 }

function likedBest(like: string, stories: Story[]): number {
  const sentences = stories.flatMap(({ kinds, interest }) =>
    kinds.map((_, at) => ({ opening: at === 0 ? 1 : 0, interest })),
  )
  const met = tasteFor(like)!(
    sentences,
    stories.flatMap(({ kinds }) => kinds.map((own) => Float32Array.of(...own, 0, 0, 0))),
  )
  const most = stories.map(({ kinds }) => Math.max(...met.splice(0, kinds.length)))
  return most.indexOf(Math.max(...most))
}

test.each<[string, string, Story]>([
  [
    'a sad story with one joke in it',
    'funny',
    {
      kinds: [
        [-1, 2, 1],
        [2, 0, 0],
        [-1, 2, 1],
        [-1, 2, 1],
      ],
      interest: 0,
    },
  ],
  ['a welcome that is told with jokes', 'funny', { ...JOKES, interest: -2 }],
  ['what is neither funny nor touching', 'happy', { kinds: [[0, -1, 0]], interest: 0 }],
])('a funny story comes before %s', (_, like, other) => {
  expect(likedBest(like, [other, JOKES])).toBe(1)
})

test.each(['light-hearted', 'uplifting', 'crazy', 'embarrassing'])(
  'what is %s is told from what is sad',
  (like) => {
    const [funny, sad] = [Float32Array.of(2, -1, 0, 0, 0, 0), Float32Array.of(-2, 2, 0, 0, 0, 0)]
    expect(likenessTo(like, funny)!).toBeGreaterThan(likenessTo(like, sad)!)
  },
)

test('a story is as touching as its kind says, and nobody knows how short that makes it', () => {
  const kinds = Float32Array.of(-1, 2, 3, 0, 0, 0)
  expect(['touching', 'funny', 'short'].map((like) => likenessTo(like, kinds))).toEqual([
    3,
    -1,
    undefined,
  ])
  expect(likenessTo('touching', new Float32Array())).toBeUndefined()
})
