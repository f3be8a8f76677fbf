/*
 * Takes a finished clip that was put together of three films, and that a plan makes anew in two
 * shapes, and moves its pieces or leaves them out. Each change is made through one version and has
 * to show in both. The helpers return new plans, so the tests can start from the same plan again
 * and again. A changed clip is read from the new plan before the next step, because toggling a
 * piece goes by what the clip handed in says.
 */
import { expect, test } from 'vitest'

import type { ForeseenResult, Project } from '../../../foundation/api/index.ts'
import { clipApart, piecesOf, withPieceMoved, withPieceToggled } from './chosen-order.ts'
import { isShownAgain } from './idle-clips.ts'
import type { Plan } from './plan-in-step.ts'

/**
 * Only the pieces behind the first are joints, so the mark has to follow the position and not the
 * film when pieces move. Three times 2,000 ms make the 6,000 ms of the finished clip below.
 */
const whole = [0, 1, 2].map((clip) => ({
  mediaId: `film ${clip}`,
  startMs: 1_000,
  endMs: 3_000,
  ...(clip > 0 && { isJoint: true as const }),
}))
const version = (id: string, aspect: ForeseenResult['aspect']): ForeseenResult => ({
  id,
  projectId: 'all',
  title: 'The best of it',
  headline: '',
  score: null,
  aspect,
  parts: whole,
  story: {
    whole,
    shown: whole,
    sentences: whole.flatMap((_, clip) =>
      ['It began.', 'It ended.'].map((text, at) => ({
        text: `${clip}: ${text}`,
        startMs: 1_000 + at * 1_000,
        endMs: 2_000 + at * 1_000,
        isSaid: true,
        wasSaid: true,
        clip,
      })),
    ),
  },
})

const plan: Plan = {
  format: { aspect: '9:16' },
  outputs: 2,
  clips: [
    { projectId: 'all', becomes: 'changed' },
    { projectId: 'all', becomes: 'changed', aspect: '1:1' },
  ],
  results: [version('1', '9:16'), version('2', '1:1')],
}
const [upright] = plan.results!

test('a finished clip that was put together is made anew in another order, in all its versions', () => {
  const finished = { width: 1080, height: 1920, durationMs: 6_000 } as Project
  const next = withPieceMoved(plan, upright!, 2, 1)
  for (const { parts, story } of next.results!) {
    expect(parts.map(({ mediaId, isJoint }) => [mediaId, isJoint])).toEqual([
      ['film 0', undefined],
      ['film 2', true],
      ['film 1', true],
    ])
    expect(story!.sentences.map(({ text }) => text[0]).join('')).toBe('002211')
  }
  const [moved] = next.results!
  // The same move undoes itself: 0 2 1 becomes 0 1 2, and the clip again shows just what the
  // finished one does.
  const [back] = withPieceMoved(next, moved!, 2, 1).results!
  const areIdle = [upright!, moved!, back!].map((each) => isShownAgain(plan, each, finished))
  expect(areIdle).toEqual([true, false, true])
  const [last] = withPieceMoved(plan, upright!, 0, 2).results!
  expect(last!.parts.map(({ mediaId }) => mediaId)).toEqual(['film 1', 'film 2', 'film 0'])
})

test('it is called by its first clip as long as nobody has given it a name', () => {
  const titled = { ...upright!, title: 'Goat + 2 more' }
  titled.story = { ...titled.story!, names: ['Goat', 'Boat', 'Coat'] }
  const called = { ...plan, results: [titled] }
  const moved = withPieceMoved(called, titled, 1, 0)
  const [first] = moved.results!
  const [piece] = piecesOf(first!)
  const left = withPieceToggled(moved, first!, piece!)!
  // With Boat moved to the front the order is Boat, Goat, Coat; without Boat, Goat leads and one
  // more is left.
  const titles = [first!, left.results![0]!].map(({ title }) => title)
  expect([piece!.title, ...titles]).toEqual(['Boat', 'Boat + 2 more', 'Goat + 1 more'])
})

test('of a finished clip that was put together, one goes as a whole in all its versions, until one is left', () => {
  const pieces = piecesOf(upright!)
  expect(pieces.map(({ title }) => title)).toEqual(['0: It began.', '1: It began.', '2: It began.'])
  // The second piece holds the sentences at 2 and 3, so 0, 1, 4 and 5 stay.
  const without = withPieceToggled(plan, upright!, pieces[1]!)!
  for (const { parts, title } of without.results!) {
    expect(parts.map(({ mediaId }) => mediaId)).toEqual(['film 0', 'film 2'])
    expect(title).toBe('The best of it')
  }
  const [left] = without.results!
  // A piece that is out is still listed at its place, which is how it can be clicked back in.
  const [first, out] = piecesOf(left!)
  const alone = withPieceToggled(without, left!, first!)!.results![0]!
  expect(alone.parts).toEqual([{ mediaId: 'film 2', startMs: 1_000, endMs: 3_000 }])
  expect(
    withPieceToggled({ ...plan, results: [alone] }, alone, piecesOf(alone)[2]!),
  ).toBeUndefined()
  expect(withPieceToggled(without, left!, out!)!.results![0]!.parts).toEqual(whole)
})

test('what a joined clip no longer shows may be a clip of its own', () => {
  const [, { isJoint: _behind, ...part }] = whole as [unknown, ForeseenResult['parts'][number]]
  const story = { ...upright!, id: '9', projectId: undefined, parts: [part], story: undefined }
  const told: Plan = { ...plan, others: [], further: [{ ...upright!, id: '8' }, story] }
  const [, second] = piecesOf(upright!)
  const without = withPieceToggled(told, upright!, second!)!
  const pieces = [...piecesOf(upright!), ...piecesOf(without.results![0]!)]
  const apart = pieces.map((piece) => clipApart(without, piece)?.id)
  // Only the piece that is out finds a clip, the one with the id 9. The clip with the id 8 comes
  // before it in the list but is passed over, as it is a finished one that was itself put
  // together.
  expect(apart).toEqual([undefined, undefined, undefined, undefined, '9', undefined])
})
