import { STORY_KINDS, type StoryKind } from '@kavrix/request-reader'
import { expect, test } from 'vitest'

import { likenessTo, tasteFor } from './liked.ts'

const kindsOf = (own: Partial<Record<StoryKind, number>>): Float32Array =>
  Float32Array.from(STORY_KINDS, (kind) => own[kind] ?? 0)

const JOKES = kindsOf({ funny: 1, sad: -1 })

test.each<[string, string, Float32Array, number]>([
  ['a sad story', 'funny', kindsOf({ funny: -1, sad: 2 }), 0],
  ['a welcome that is told with jokes', 'funny', JOKES, -2],
  ['what is neither funny nor touching', 'happy', kindsOf({ sad: -1 }), 0],
  ['what went well', 'stuff that went wrong', kindsOf({ mishap: -1 }), 0],
])('a funny story comes before %s for whoever wants something %s', (_, like, other, interest) => {
  const taste = tasteFor(like)!
  expect(taste(JOKES, 0)).toBeGreaterThan(taste(other, interest))
  // There are always some that are liked best, and none of the others is lost.
  expect(taste(other, interest)).toBeGreaterThan(0)
})

test.each(['light-hearted', 'uplifting', 'crazy', 'embarrassing'])(
  'what is %s is told from what is sad',
  (like) => {
    const [funny, sad] = [kindsOf({ funny: 2, sad: -1 }), kindsOf({ funny: -2, sad: 2 })]
    expect(likenessTo(like, funny)!).toBeGreaterThan(likenessTo(like, sad)!)
  },
)

test('a story is as touching as its kind says, and nobody knows how short that makes it', () => {
  const kinds = kindsOf({ funny: -1, sad: 2, touching: 3 })
  expect(['touching', 'funny', 'short'].map((like) => likenessTo(like, kinds))).toEqual([
    3,
    -1,
    undefined,
  ])
  expect(likenessTo('touching', new Float32Array())).toBeUndefined()
})
