import { expect, test } from 'vitest'

import { kindsTold, STORY_KINDS, type StoryKind } from './told-kinds.ts'

test('of stories that lie in the same direction, the words tell what kind each of them is', () => {
  const said: [StoryKind, string[]][] = [
    ['sad', ['My brother died that winter.', 'We cried, and nobody said a word at the funeral.']],
    ['useful', ['Never use too much oil.', 'Take a spoon of it, and let it cook slowly.']],
    ['exciting', ['The storm broke the rope.', 'We climbed down in the dark to rescue the boy.']],
  ]
  const kinds = kindsTold(
    said.map(([, lines]) => lines.map((line) => ({ said: line, meaning: new Float32Array(512) }))),
  )
  const most = said.map(([kind]) => {
    const values = kinds.map((own) => own[STORY_KINDS.indexOf(kind)]!)
    return said[values.indexOf(Math.max(...values))]![0]
  })
  expect(most).toEqual(said.map(([kind]) => kind))
})
