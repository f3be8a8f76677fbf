import { expect, test } from 'vitest'

import type { HeardVideo } from '../../media/heard-video.ts'
import type { StoredMedia } from '../../media/media-record.ts'
import { timedWordsOf } from '../../media/speech.ts'
import type { MarkedPassage, Reading } from '../../requests/index.ts'
import { kindsAsked } from './questions-asked.ts'

test('whether a clip stays is asked of the plan, also where the film tells of the same', async () => {
  const words = timedWordsOf('Then there was the cow. I charged her as two prams.', 0)
  const film: HeardVideo = {
    source: { mediaId: 'talk' } as StoredMedia,
    hearing: { kind: 'heard', words },
  }
  const text = 'And the cow stays, right?'
  const kept = { mark: 'kept', text: 'cow', start: 8 } as MarkedPassage
  const asking = { text, acts: ['ask'], subjects: ['inside'], passages: [kept] }
  const kinds = await kindsAsked([asking as unknown as Reading], [film], { state: 'made' })
  expect(kinds).toEqual([{ kind: 'becomes', isSure: true }])
})
