import { expect, test } from 'vitest'

import type { ForeseenResult } from '../../../foundation/api/index.ts'
import { piecesOf, withPieceToggled } from './chosen-order.ts'
import type { Plan } from './plan-in-step.ts'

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
    sentences: whole.flatMap((_, clip) =>
      ['It began.', 'It ended.'].map((text, at) => ({
        text: `${clip}: ${text}`,
        startMs: 1_000 + at * 1_000,
        endMs: 2_000 + at * 1_000,
        isSaid: true,
        clip,
      })),
    ),
  },
})

test('of a finished clip that was put together, one goes as a whole in all its versions, until two are left', () => {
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
  const pieces = piecesOf(plan, upright!)
  expect(pieces.map(({ title }) => title)).toEqual(['0: It began.', '1: It began.', '2: It began.'])
  const without = withPieceToggled(plan, upright!, pieces[1]!)!
  for (const { parts, title } of without.results!) {
    expect(parts.map(({ mediaId }) => mediaId)).toEqual(['film 0', 'film 2'])
    expect(title).toBe('The best of it')
  }
  const [left] = without.results!
  const [first, out] = piecesOf(without, left!)
  expect(withPieceToggled(without, left!, first!)).toBeUndefined()
  expect(withPieceToggled(without, left!, out!)!.results![0]!.parts).toEqual(whole)
})
