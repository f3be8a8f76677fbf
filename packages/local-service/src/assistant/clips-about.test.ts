import { expect, test } from 'vitest'

import { timedWordsOf } from '../media/speech.ts'
import type { Brief } from '../runs/brief.ts'
import { clipsAbout } from './clips-about.ts'
import type { StoredConversation } from './conversation-shelf.ts'
import type { Wish } from './wish.ts'

test('a clip that somebody misses is found by what is said in it', () => {
  const words = timedWordsOf('The letter came late. Then our tandem broke in the rain.', 0)
  const [second] = words.filter(({ text }) => text === 'Then')
  const parts = {
    letter: { mediaId: 'talk', startMs: 0, endMs: second!.start },
    tandem: { mediaId: 'talk', startMs: second!.start, endMs: words.at(-1)!.end },
  }
  const collaborators = {
    media: { get: () => ({}) },
    transcripts: { hearingOf: () => ({ kind: 'heard', words }) },
    changedClipsOf: (_: string, _conversation: string, { clips = [] }: Brief) => ({
      clips: clips.map(({ projectId }) => ({ parts: [parts[projectId as keyof typeof parts]] })),
    }),
  } as unknown as Parameters<typeof clipsAbout>[3]
  const results = { projectIds: Object.keys(parts), titles: ['It came late', 'In the rain'] }
  const clipsWith = (topic: string): string =>
    clipsAbout(
      { results, latest: { missed: { topic } } } as Wish,
      {} as StoredConversation,
      {} as Brief,
      collaborators,
    )
  expect(clipsWith('the tandem')).toBe('“In the rain”')
  expect(clipsWith('the dog')).toBe('')
})
