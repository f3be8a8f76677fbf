import { expect, test } from 'vitest'

import { isMade, type PlannedClip } from '../../../runs/brief.ts'
import { withoutLostFilms } from './lost-films.ts'

const changed = (projectId: string): PlannedClip => ({ projectId, becomes: 'changed' })
const kept = (projectId: string): PlannedClip => ({ projectId, becomes: 'kept' })
const joined = (...films: string[]): PlannedClip => ({
  becomes: 'joined',
  joins: films.map((mediaId) => ({
    projectId: mediaId,
    title: '',
    parts: [{ mediaId, startMs: 0, endMs: 1 }],
  })),
})

test.each<[string, PlannedClip[], PlannedClip[], string[]]>([
  ['nothing of it', [changed('here'), joined('here')], [changed('here'), joined('here')], []],
  [
    'the film of a clip',
    [changed('gone'), changed('here')],
    [kept('gone'), changed('here')],
    ['gone'],
  ],
  ['a film of a clip of several', [changed('both')], [kept('both')], ['both']],
  [
    'a film of what is put together',
    [joined('gone', 'one', 'two')],
    [joined('one', 'two')],
    ['gone'],
  ],
  [
    'all but one of what is put together for others',
    [
      { ...kept('gone'), becomes: 'replaced' },
      { ...kept('one'), becomes: 'replaced' },
      joined('gone', 'one'),
    ],
    [kept('gone'), kept('one')],
    ['gone'],
  ],
])('a plan of which %s was deleted makes what is left', (_what, clips, left, staying) => {
  const films: Record<string, string[]> = { gone: ['gone'], both: ['here', 'gone'] }
  const partsOf = (id: string) =>
    (films[id] ?? [id]).map((mediaId) => ({ mediaId, startMs: 0, endMs: 1 }))
  const count = clips.filter(isMade).length
  const after = withoutLostFilms(
    { request: '', links: [], clips, count },
    { partsOf },
    (id) => id !== 'gone',
  )
  expect(after).toMatchObject({ staying, wish: { clips: left } })
  expect(after.wish.count).toBe(left.filter(isMade).length)
})
