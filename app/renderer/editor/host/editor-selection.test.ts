/*
 * Checks that a selection is narrowed to the items a project still holds, including items inside a
 * group, and falls back to the shared empty one when its clip is gone.
 */
import { group, image, project } from '@kavrix/editor-document/testing'
import { expect, test } from 'vitest'

import { type EditorSelection, emptySelection, presentSelectionOf } from './editor-selection.ts'

test('a selection keeps only what the project still holds', () => {
  const held = project({ main: [image('a', 0, 1)], over: [group('g', 0, [image('inner', 0, 1)])] })
  const present: EditorSelection[] = [
    { kind: 'items', ids: ['a'], cell: 1 },
    { kind: 'items', ids: ['inner', 'g'] },
    { kind: 'transition', clipId: 'a' },
  ]
  // `toBe` asks for the very same object, as an unchanged selection must not look new to memos.
  for (const selection of present) expect(presentSelectionOf(held, selection)).toBe(selection)
  const ofItems = presentSelectionOf(held, { kind: 'items', ids: ['gone', 'a'] })
  expect(ofItems).toEqual({ kind: 'items', ids: ['a'] })
  for (const kind of ['caption', 'transition'] as const) {
    expect(presentSelectionOf(held, { kind, clipId: 'gone' })).toBe(emptySelection)
  }
})
