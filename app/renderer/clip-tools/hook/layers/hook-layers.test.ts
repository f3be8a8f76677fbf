import { readEditorDocument, type TimelineItem } from '@kavrix/editor-document'
import { image, layoutOf, text } from '@kavrix/editor-document/testing'
import { expect, test } from 'vitest'

import { clipDocument, shot } from '../../testing/hook-clips.ts'
import { applyHookLayers, type HookTeaser, hookTeaserId, readCollectionHook } from './index.ts'

const teaserAt = (start: number): TimelineItem => shot(hookTeaserId, start, [5, 8])
const SHORTER: HookTeaser = { startTime: 2, endTime: 4, transition: 'cut' }

test.each([
  [
    'behind two pictures',
    [image('p', 0, 2), image('q', 2, 2), teaserAt(4), shot('a', 7, [0, 10])],
    [text('before', 3, 1), text('over', 5, 1), text('after', 8, 1)],
    ['p 0–2, q 2–4, a 4–14', 'before 3–4, over 4–5, after 5–6'],
    ['p 0–2, q 2–4, collection-hook-teaser 4–6, a 6–16', 'before 3–4, over 5–6, after 7–8'],
  ],
  [
    'between two scenes',
    [shot('a', 0, [0, 5]), teaserAt(5), shot('b', 8, [5, 10])],
    [text('over', 6, 1), text('after', 9, 1)],
    ['a 0–5, b 5–10', 'over 5–6, after 6–7'],
    ['a 0–5, collection-hook-teaser 5–7, b 7–12', 'over 6–7, after 8–9'],
  ],
])('a teaser %s is taken out and changed where it stands', (_, main, texts, without, changed) => {
  const document = clipDocument({ main, texts })
  const rowsWith = (teaser: HookTeaser | null): string[] => {
    const hooked = applyHookLayers(document, { ...readCollectionHook(document), teaser })
    return Object.values(layoutOf(readEditorDocument(hooked).project))
  }
  expect(rowsWith(null)).toEqual(without)
  expect(rowsWith(SHORTER)).toEqual(changed)
})
