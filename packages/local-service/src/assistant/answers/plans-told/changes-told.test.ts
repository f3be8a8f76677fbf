/*
 * Checks the wording of plans in two ways. The first table builds planned clips by hand and joins
 * what clipsTold, newPlanOf and movesTold say of them into one line. The second plays three
 * messages through converse, then reads the plan's sentence and the text that comes with it.
 */
import { expect, test } from 'vitest'

import { converse } from '../../../judged/converse.ts'
import type { Brief, PlannedClip } from '../../../runs/brief.ts'
import type { Wish } from '../../wish/wish.ts'
import { briefAsMade } from './brief-writing.ts'
import { clipsTold, movesTold } from './changes-told.ts'
import { newPlanOf } from './plan.ts'

/**
 * Two ids share the title “Bread”, and movesTold goes by titles: when “wideBread” comes back as
 * “bread” goes, this is told as “Bread” being as it was before, not as one clip in and another
 * out.
 */
const TITLES: Record<string, string> = {
  bread: 'Bread',
  salt: 'Salt',
  oven: 'Oven',
  milk: 'Milk',
  wideBread: 'Bread',
}
const SET = ['bread', 'salt', 'oven', 'milk']
/**
 * Every shape here is 9:16, so a planned 16:9 or 1:1 counts as another shape, while `upright`
 * leaves no shape to tell.
 */
const MADE: Wish = {
  request: '4 clips',
  links: [],
  goal: 'CLIPS',
  results: {
    projectIds: SET,
    titles: SET.map((id) => TITLES[id]!),
    shapes: SET.map(() => '9:16'),
  },
}
const WISH: Wish = { ...MADE, from: MADE }

/**
 * With isAsLong set no length is told, and without isBeside another shape is told as “in place
 * of”. The changes are spread last, so they win over these defaults.
 */
const wide = (projectId: string, changes: Partial<PlannedClip> = {}): PlannedClip => {
  return { projectId, becomes: 'changed', isAsLong: true, aspect: '16:9', ...changes }
}
const cut = { parts: [], told: 'without “It burnt”' }
const kept = (projectId: string): PlannedClip => ({ projectId, becomes: 'kept' })
const out = (projectId: string): PlannedClip => ({ projectId, becomes: 'replaced' })
const back = (projectId: string): PlannedClip => ({ ...kept(projectId), isBack: true })
const upright = { aspect: '9:16' } as const
/**
 * Both are needed: while isAsLong is true, changeOf ignores what lasting says.
 */
const short = { isAsLong: false, lasting: 'about 9 seconds' }

function planTold(clips: PlannedClip[]): string {
  // Kept and replaced clips add no output. movesTold compares this number with that of the changed
  // clips: 1 output with 1 changed has nothing new, so “Salt” is taken out, while 1 output with
  // none changed puts the new clip in place of “Salt”.
  const outputs = clips.filter(({ becomes }) => /changed|new/.test(becomes)).length
  const { results: _made, ...made } = MADE
  const brief = { ...made, goal: 'CLIPS', format: upright, media: [], clips, outputs } as unknown
  const plan = brief as Brief
  const changed = clipsTold(plan, briefAsMade(WISH, plan), WISH)
  const { replaced, moves } = movesTold(plan, WISH, (id) => TITLES[id]!)
  const news = newPlanOf(plan)
  // What was replaced is told only behind the new clips that take its place, and parts with
  // nothing to say drop out before the joining.
  return [changed, news && news + replaced, ...moves].filter(Boolean).join('; ')
}

test.each<[string, PlannedClip[]]>([
  [
    'all 4 clips, horizontal, in place of those that you have; “Oven”, also without “It burnt”',
    [wide('bread'), wide('salt'), wide('oven', { cut }), wide('milk')],
  ],
  [
    '“Bread”, horizontal, beside the one that you have; “Salt”, horizontal, in place of the one that you have',
    [wide('bread', { isBeside: true }), wide('salt')],
  ],
  [
    '“Bread”, without “It burnt”; “Salt” is taken out',
    [wide('bread', { ...upright, cut }), out('salt')],
  ],
  [
    '“Bread” and “Salt”, each about 9 seconds long; “Salt”, also horizontal, in place of the one that you have',
    [wide('bread', { ...upright, ...short }), wide('salt', short)],
  ],
  [
    '“Bread”, horizontal and square, beside the one that you have',
    [wide('bread', { isBeside: true }), wide('bread', { aspect: '1:1', isBeside: true })],
  ],
  [
    '1 clip of the strongest moments, in place of “Salt”; “Bread” as it was before',
    [back('wideBread'), out('bread'), out('salt'), { becomes: 'new' }],
  ],
  [
    '2 clips of the strongest moments, each about 9 seconds long, one of them square',
    [
      { becomes: 'new', lasting: 'about 9 seconds' },
      { becomes: 'new', lasting: 'about 9 seconds', aspect: '1:1' },
    ],
  ],
  ['1 clip of the strongest moments, square', [{ becomes: 'new', aspect: '1:1' }]],
])('a plan is told as “%s”', (told, clips) => {
  expect(planTold(clips)).toBe(told)
})

test.each([
  ['replace the second one', '1 new clip of the strongest moments, in place of “The long way”'],
  ['others', '3 new clips of the strongest moments, in place of all 3 clips'],
  ['one more', '1 more clip of the strongest moments'],
  [
    'make one clip about the tin, instead of the last one',
    '1 new clip about the tin, in place of “The sea”',
  ],
  [
    'rather the brown cheese than the sea',
    '1 new clip about the brown cheese, in place of “The sea”',
  ],
])('after “%s” it is told once what comes and what goes: %s', (wish, told) => {
  const { plan, text } = converse(['3 clips', 'start', wish])
  expect(plan).toBe(told)
  expect(text).not.toContain(told)
})
