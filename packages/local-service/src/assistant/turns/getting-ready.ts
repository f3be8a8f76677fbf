import { setImmediate as others } from 'node:timers/promises'

import { meanings, topicMeanings } from '@kavrix/meaning'
import { clipsAfter, titlesWithin } from '@kavrix/request-reader'

import { wordsWithTagsIn } from '../../english/grammar.ts'
import { readingOf } from '../../requests/index.ts'

const ORDER = 'Three clips about the dog, please'
const STORY = { said: 'My dog can swim.', there: [], planned: [], gone: [] }

/** All that reads messages is loaded when it is first asked: the first message would wait for that. */
export async function getReadyToRead(): Promise<void> {
  const readers = [
    () => wordsWithTagsIn(ORDER),
    () => readingOf(ORDER, { state: 'none' }),
    () => clipsAfter(ORDER, [], [STORY], false),
    () => titlesWithin([STORY.said]),
  ]
  for (const read of readers) {
    read()
    await others()
  }
  await Promise.all([meanings, topicMeanings].map(({ read }) => read([ORDER])))
}
