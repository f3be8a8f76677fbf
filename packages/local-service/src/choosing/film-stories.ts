import type { Part } from './film.ts'
import { isGreeting } from './greetings.ts'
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

/** Those that somebody may want to see: nobody is offered a mere welcome, or a goodbye */
export function offeredPartsIn(speech: Speech, mediaId: string): Part[] {
  const sentences = sentencesIn(speech)
  const stories = storiesOf(sentences)
  return storyPartsIn(speech, mediaId).filter((_, place) => {
    const { first, last } = stories[place]!
    const told = sentences.slice(first, last + 1)
    return !isGreeting(told, { place, stories: stories.length }, 'sure')
  })
}
