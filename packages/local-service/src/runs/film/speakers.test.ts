import { expect, test } from 'vitest'

import type { HeardVideo } from '../../media/heard-video.ts'
import type { StoredMedia } from '../../media/media-record.ts'
import { timedWordsOf } from '../../media/speech.ts'
import { topicNamed } from '../../requests/index.ts'
import { isSpeaker } from './speakers.ts'

const STORIES = `The boat had a hole. We rowed all night. Nobody slept. My sister Priya sang to us.
  In the morning we saw a tower. A dog barked. They gave the baby Maureen as a middle name.`

test.each([
  [
    `Hello, I'm Maureen, and I row. It began in May. ${STORIES} That was it. Thank you. Good night.`,
  ],
  [`With me is Desmond, who rows. Welcome. Hello. ${STORIES} So it went. Thanks, Desmond. Bye.`],
])('who introduces themselves, or is introduced, is no subject: %s', (text) => {
  const videos = [
    {
      source: { mediaId: 'talk' } as StoredMedia,
      hearing: { kind: 'heard', words: timedWordsOf(text, 500) },
    },
  ] as HeardVideo[]
  const speakers = ['Maureen', 'desmond', 'Priya', 'the boat', 'Oyvind'].filter((name) =>
    isSpeaker(topicNamed(name), videos),
  )
  expect(speakers).toEqual([text.includes('Desmond') ? 'desmond' : 'Maureen'])
})
