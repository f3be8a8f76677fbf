import { expect, test } from 'vitest'

import type { StoryKind } from './told-kinds.ts'
import { kindsWanted } from './wanted-kinds.ts'

test.each<[StoryKind | undefined, string[]]>([
  ['funny', ['funny', 'most entertaining', 'with a good laugh', 'light-hearted']],
  ['sad', ['the saddest', 'a tear-jerker', 'gut-wrenching']],
  ['touching', ['heart-warming', 'that go to the heart', 'something that hits you in the feels']],
  ['useful', ['the best tips', 'people can learn something from', 'life hacks']],
  ['exciting', ['more action', 'hair-raising', 'dangerous moments']],
  ['mishap', ['stuff that went wrong', 'biggest fails', 'where things go wrong']],
  ['beginning', ['how it all began', 'how they got started']],
  ['customer', ['a customer story', 'guests']],
  // Some name a story, others say how a clip is to look, or what is to stay out.
  [
    undefined,
    ['the ring mishap', 'the love letter', 'soup disaster', 'his father', 'the accident'],
  ],
  [undefined, ['short', 'with subtitles', 'punchier', 'the strongest', 'wide', 'calm']],
  [undefined, ['nothing sad', 'not too sad', 'no drama']],
])('of stories, %s ones are asked for by %j', (kind, phrases) => {
  expect(phrases.map((phrase) => [phrase, kindsWanted(phrase)])).toEqual(
    phrases.map((phrase) => [phrase, kind ? [kind] : []]),
  )
})
