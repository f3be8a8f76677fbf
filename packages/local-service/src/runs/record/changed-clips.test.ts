import { expect, test } from 'vitest'

import type { HeardVideo } from '../../media/heard-video.ts'
import { timedWordsOf } from '../../media/speech.ts'
import type { Brief, PlannedClip } from '../brief.ts'
import { momentsFor } from '../choice/moments.ts'
import type { Moment } from '../clips/moment.ts'
import { filmFor } from '../film/run-film.ts'
import { createChangedClips } from './changed-clips.ts'
import { createDelivered } from './delivered.ts'
import { type Taken, takenOf } from './taken.ts'

const saidOf = (days: number): HeardVideo => {
  const said = Array.from({ length: days }, (_, day) => `On day ${day} we went on along the coast.`)
  const words = timedWordsOf(said.join(' '), 0)
  const source = { mediaId: 'talk', fileName: 'talk.mp4', durationMs: words.at(-1)!.end }
  return { source, hearing: { kind: 'heard', words } } as HeardVideo
}

test('a further clip beside some that are changed shows nothing of those that stay', () => {
  const talk = saidOf(24)
  const brief = { goal: 'CLIPS', request: '3 clips, 10 seconds', outputs: 3 } as Brief
  const made = momentsFor(brief, filmFor(brief, [talk])).map(takenOf)
  const projectIds = ['one', 'two', 'three']
  const moments = made.map((moment, result) => ({ ...moment, result }))
  const run = { conversationId: 'c', brief, projectIds, moments, progress: { outputs: [] } }
  const changedClipsOf = createChangedClips(
    { table: () => ({ all: () => [run] }) } as never,
    { allOf: () => projectIds.map((projectId) => ({ projectId })) } as never,
  )
  const clips: PlannedClip[] = projectIds.map((projectId, at) => ({
    projectId,
    becomes: at === 0 ? 'changed' : 'kept',
  }))
  const next = { ...brief, outputs: 2, clips }
  const shown = changedClipsOf('sam', 'c', next)
  const [changed, further] = momentsFor(next, filmFor(next, [talk], { shown })).map(takenOf)
  expect(changed).toEqual(made[0])
  const isShown = made.some(
    (clip) => clip.startMs < further!.endMs && clip.endMs > further!.startMs,
  )
  expect(isShown).toBe(false)
})

test('a summary shows just the same in another shape, and is no clip of any of its stories', () => {
  const talk = saidOf(60)
  const brief = { goal: 'CLIPS', request: 'A summary of 20 seconds', outputs: 1 } as Brief
  const partsOf = ({ sequels = [], ...opening }: Moment): Taken[] =>
    [opening, ...sequels].map((part) => ({
      ...takenOf(part),
      ...('isJoint' in part && { isJoint: part.isJoint }),
    }))
  const made = partsOf(momentsFor(brief, filmFor(brief, [talk]))[0]!)
  expect(made.length).toBeGreaterThan(1)
  const moments = made.map((part) => ({ ...part, result: 0 }))
  const run = {
    conversationId: 'c',
    brief,
    projectIds: ['sum'],
    moments,
    progress: { outputs: [] },
  }
  const storeOf = (one: object) => ({ table: () => ({ all: () => [one] }) }) as never
  const changedClipsOf = createChangedClips(storeOf(run), {
    allOf: () => [{ projectId: 'sum' }],
  } as never)
  const clips: PlannedClip[] = [
    { projectId: 'sum', becomes: 'changed', aspect: '1:1', isAsLong: true },
  ]
  const next: Brief = { ...brief, request: '1 clip', clips }
  const shown = changedClipsOf('sam', 'c', next)
  expect(momentsFor(next, filmFor(next, [talk], { shown })).map(partsOf)).toEqual([made])
  const delivered = createDelivered(storeOf({ ...run, brief: next }))('c')
  expect(delivered.every(({ isOfSummary }) => isOfSummary)).toBe(true)
})

test.each([
  ['keeps the name of its first clip', 'Goat + 2 more', [0, 2], 'Goat + 1 more'],
  ['is named anew where another one comes first', 'Goat + 2 more', [1, 0, 2], undefined],
  ['keeps a name that somebody has given it', 'All my animals', [1, 2], 'All my animals'],
])('what was put together and is cut %s', (_, title, places, expected) => {
  const parts = [0, 1, 2].map((at): Taken => {
    return { mediaId: 'talk', startMs: at * 9_000, endMs: at * 9_000 + 5_000, isJoint: true }
  })
  const run = {
    conversationId: 'c',
    brief: { request: '' },
    projectIds: ['all'],
    moments: parts.map((part) => ({ ...part, result: 0 })),
    progress: { outputs: [{ status: 'DONE', title }] },
  }
  const changedClipsOf = createChangedClips(
    { table: () => ({ all: () => [run] }) } as never,
    { allOf: () => [{ projectId: 'all' }] } as never,
  )
  const cut = { parts: places.map((at) => parts[at]!), told: '' }
  const clips: PlannedClip[] = [{ projectId: 'all', becomes: 'changed', cut }]
  const { joined } = changedClipsOf('sam', 'c', { request: '', clips } as unknown as Brief)!
  expect(joined!.map((clip) => clip.title)).toEqual([expected])
})
