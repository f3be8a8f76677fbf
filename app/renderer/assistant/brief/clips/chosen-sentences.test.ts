/*
 * Leaves sentences out of clips and puts them back, and follows that choice through other clicks
 * on the plan. Each clip has two sentences, and saidIn writes down which are said: "A1 B01" means
 * that A says only its second one and B says both. The proposed plan still has every sentence, so
 * a choice that got lost would show as "A01".
 */
import { expect, test } from 'vitest'

import { type ForeseenResult, placesSaid, type Project } from '../../../foundation/api/index.ts'
import { withClipToggled } from './chosen-clips.ts'
import { withMomentToggled } from './chosen-moments.ts'
import { withSentenceToggled } from './chosen-sentences.ts'
import type { Plan } from './plan-in-step.ts'

const clip = (id: string, changes: Partial<ForeseenResult> = {}): ForeseenResult => ({
  id,
  title: id,
  headline: '',
  score: null,
  aspect: '9:16',
  parts: [{ mediaId: 'film', startMs: 0, endMs: 2_000 }],
  story: {
    sentences: [0, 1].map((at) => ({
      text: `${id}${at}`,
      startMs: at * 1_000,
      endMs: at * 1_000 + 1_000,
      isSaid: true,
    })),
  },
  ...changes,
})
const [A, B] = [clip('A'), clip('B')]
const PLAN: Plan = { format: { aspect: '9:16' }, outputs: 2, results: [A, B], others: [clip('C')] }
const saidIn = ({ results = [] }: Plan): string =>
  results.map((each) => `${each.id}${placesSaid(each).join('')}`).join(' ')

test('a sentence goes, and stays away whatever other moment is chosen', () => {
  const without = withSentenceToggled(PLAN, A, 0)!
  expect(saidIn(without)).toBe('A1 B01')
  expect(saidIn(withMomentToggled(without, B, PLAN)!)).toBe('A1')
  // The changed clip has to be handed in, since toggling starts from what that clip says: with A
  // itself, which says both, leaving out the second sentence would be allowed.
  const [left] = without.results!
  expect(withSentenceToggled(without, left!, 1)).toBeUndefined()
  expect(saidIn(withSentenceToggled(without, left!, 0)!)).toBe('A01 B01')
})

test('both versions of one clip go on saying the same', () => {
  const upright = clip('A', { projectId: 'a' })
  const wide = clip('B', { projectId: 'a', aspect: '16:9' })
  const next = withSentenceToggled({ ...PLAN, results: [upright, wide] }, upright, 1)!
  expect(saidIn(next)).toBe('A0 B0')
})

test('a finished clip that leaves the change and joins it again says what was chosen', () => {
  const original: Plan = {
    ...PLAN,
    others: undefined,
    results: [clip('A', { projectId: 'a' }), clip('B', { projectId: 'b' })],
    clips: ['a', 'b'].map((projectId) => ({ projectId, becomes: 'changed' })),
  }
  const project = { width: 9, height: 16 } as Project
  const toggled = (plan: Plan) => withClipToggled(plan, 'a', original, { a: project, b: project })!
  const without = toggled(withSentenceToggled(original, original.results![0]!, 0)!)
  // The clip comes back behind B, still without its first sentence.
  expect([saidIn(without), saidIn(toggled(without))]).toEqual(['B01', 'B01 A1'])
})
