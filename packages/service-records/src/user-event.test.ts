/*
 * Sends raw messages through the parser and checks its three outcomes: an event, an unknown type
 * and an invalid body. The cases also settle which bad parts spoil an event and which are merely
 * emptied.
 */
import { expect, test } from 'vitest'

import { parseUserEvent } from './user-event.ts'

/**
 * A string is passed on as it is, so that a test can send broken JSON.
 */
const parse = (event: string, body: unknown, id?: string) =>
  parseUserEvent({ event, id, data: typeof body === 'string' ? body : JSON.stringify(body) })

test('an event without a version has that of its id', () => {
  const body = { balance: 5, held: 0, surprise: true }
  expect(parse('credits.changed', body, '17')).toEqual({
    kind: 'event',
    event: { type: 'credits.changed', data: { balance: 5, held: 0, version: 17 } },
  })
  // A version in the body wins over the id, so 3 stays and 17 is ignored.
  expect(parse('credits.changed', { ...body, version: 3 }, '17')).toMatchObject({
    event: { data: { version: 3 } },
  })
  expect(parse('credits.changed', body, 'x17')).toMatchObject({ kind: 'invalid' })
})

test('tells events it does not know from events it cannot read', () => {
  // Plain objects inherit `toString`, so a lookup that followed the prototype would take it for a
  // known type.
  expect(parse('toString', {})).toEqual({ kind: 'unknown-type', type: 'toString' })
  expect(parse('media.updated', 'no JSON')).toMatchObject({
    kind: 'invalid',
    type: 'media.updated',
  })
  expect(
    parse('project.updated', { projectId: 'p', headRevision: 1, status: null }, '1'),
  ).toMatchObject({ kind: 'invalid' })
})

test('a run is known even when its progress is not', () => {
  const run = { runId: 'r', status: 'RUNNING', version: 1, waitingFor: 'MAGIC' }
  // Only the first stage survives, and its numeric `startedAt` becomes null; the second has an
  // unknown name and the third is no object.
  const stages = [{ stage: 'FIND', startedAt: 5 }, { stage: 'DREAM' }, 'EDIT']
  expect(parse('run.updated', { ...run, progress: 'half' })).toMatchObject({
    event: { data: { progress: null, waitingFor: null } },
  })
  expect(parse('run.updated', { ...run, progress: { stages, outputs: 'many' } })).toMatchObject({
    event: {
      data: {
        progress: {
          stage: null,
          stages: [{ stage: 'FIND', startedAt: null, endedAt: null }],
          outputs: [],
        },
      },
    },
  })
})
