import type { Part } from './film.ts'
import { sentencesIn, type Speech } from './sentences.ts'
import { rangeOf } from './spoken-moments.ts'
import { storiesOf } from './stories.ts'

/** Every story that is told in a video, from its first sentence to its last */
export function storyPartsIn(speech: Speech, mediaId: string): Part[] {
  const sentences = sentencesIn(speech)
  return storiesOf(sentences).map(({ first, last }) => ({
    mediaId,
    ...rangeOf(sentences.slice(first, last + 1), speech),
  }))
}
