/*
 * Checks that "those" or "the rest", said after a shape that was only named, turns into the
 * numbers of the clips meant. Orders that take nothing out, or name a shape that no clip has, stay
 * as they are.
 */
import { expect, test } from 'vitest'

import { presentOf } from '../clips-spoken-of/present.ts'
import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import { withShapesPointedAt } from './shapes-pointed-at.ts'

const { made, facts } = finishedClips(BAKERS)
/**
 * The shapes alternate, so upright means clips 1 and 3, and wide means clips 2 and 4.
 */
const CLIPS = { ...presentOf(made, facts), shapes: ['9:16', '16:9', '9:16', '16:9'] as const }

// Refusing a shape takes out the clips that have it; keeping one takes out all others. Where
// everything is made upright first, "bin those" vanishes: the wide clips are changed, and deleting
// them too would lose them.
test.each([
  [
    'forget landscape, delete those. and the ring one shorter',
    'delete clip 2 and clip 4. and the ring one shorter',
  ],
  ["we don't need portrait any more, they can go", 'clip 1 and clip 3 can go'],
  ['the wide format is dead. throw them out please', 'throw clip 2 and clip 4 out please'],
  ['wide is not needed now, get rid of those', 'get rid of clip 2 and clip 4'],
  ['only upright from now on, drop the rest', 'drop clip 2 and clip 4'],
  ['keep landscape, the others can go', 'clip 1 and clip 3 can go'],
  ['forget square, delete those', undefined],
  ["make everything upright, wide isn't working for us, bin those", 'make everything upright, '],
  ['forget the wide ones, delete those', undefined],
  ['forget landscape, make them upright', undefined],
  ['only upright from now on, please', undefined],
])('%j takes out the clips of the shape that was named: %j', (text, told = text) => {
  expect(withShapesPointedAt(text, { ...CLIPS, shapes: [...CLIPS.shapes] })).toBe(told)
})
