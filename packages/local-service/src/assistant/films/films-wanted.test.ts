import { expect, test } from 'vitest'

import type { StoredMedia } from '../../media/media-record.ts'
import { timedWordsOf } from '../../media/speech.ts'
import type { StoredConversation } from '../conversation/conversation-shelf.ts'
import { filmsWanted } from './films-wanted.ts'

const SAID: Record<string, string> = {
  choir: 'I met my husband at the wedding. The wedding was long. We bought a piano in March.',
  altos: 'My sister sang at a wedding. It was her own wedding. The mouse lived in the organ.',
}
const FILMS = Object.keys(SAID).map(
  (mediaId) => ({ mediaId, contentKind: 'VIDEO', fileName: `${mediaId}.mp4` }) as StoredMedia,
)
const collaborators = {
  media: {
    allOf: () => FILMS,
    get: (id: string) => FILMS.find(({ mediaId }) => mediaId === id),
  },
  transcripts: {
    hearingOf: ({ mediaId }: StoredMedia) => ({
      kind: 'heard',
      words: timedWordsOf(SAID[mediaId]!, 0),
    }),
  },
} as unknown as Parameters<typeof filmsWanted>[2]

test.each([
  ['the wedding', 2, ['choir', 'altos']],
  ['the wedding', 1, ['choir']],
  ['the mouse', 2, ['altos']],
])('what tells of %j in %i clips comes from %j', (topic, count, films) => {
  const parts = [{ type: 'media', mediaIds: Object.keys(SAID) }]
  const conversation = { userId: 'sam', resources: [], messages: [{ role: 'USER', parts }] }
  const request = `${count} clips about ${topic}`
  const wish = { request, goal: 'CLIPS' as const, count, links: [] }
  const used = filmsWanted(wish, conversation as unknown as StoredConversation, collaborators)
  expect(used).toEqual(films)
})
