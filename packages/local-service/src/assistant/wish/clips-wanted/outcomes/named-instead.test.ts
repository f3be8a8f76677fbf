/*
 * Checks that a story named in a correction takes the place of a planned clip that is dropped,
 * instead of an arbitrary other one. Each row sets which stories an earlier step let come and how
 * many unnamed clips it added, then looks at what withNamedInstead leaves.
 */
import type { Outcome } from '@kavrix/request-reader'
import { expect, test } from 'vitest'

import { readingOf } from '../../../../requests/index.ts'
import { untold } from '../there/planned.ts'
import type { Story } from '../there/stories-known.ts'
import { withNamedInstead } from './named-instead.ts'

const storyOf = (said: string, isPlanned = false): Story => ({
  clips: [],
  former: [],
  planned: isPlanned ? [{ id: 'new 0', clip: { becomes: 'new' }, shape: 'wide' }] : [],
  isHeard: true,
  whole: untold(),
  known: { there: [], planned: isPlanned ? ['wide'] : [], gone: [], said },
})
/**
 * Two stories mention a moon, one of them twice, so the number of matching words decides which is
 * meant.
 */
const STORIES = {
  letter: storyOf('There was this love letter in the drawer.', true),
  moon: storyOf('It was a plywood moon. I dropped the moon on the king.'),
  night: storyOf('My last night was in May, with a moon.'),
}

// With the letter still coming, as in the third row, nothing has gone and the outcome stays as it
// was.
test.each([
  ['not the letter again, the moon one please', ['night'], 0, ['moon']],
  ['not the letter again, the moon one please', [], 1, ['moon']],
  ['not the letter again, the moon one please', ['letter', 'night'], 0, ['letter', 'night']],
  ['not the letter, something else', ['night'], 0, ['night']],
])('%j, taken for %j and %i others, brings %j', (text, found, added, coming) => {
  const names = Object.keys(STORIES)
  const after: Outcome = {
    added,
    stories: names.map((name) => ({
      shapes: found.includes(name) ? ['wide'] : [],
      extent: 'same',
    })),
  }
  const said = readingOf(text, { state: 'made', form: 'clips', count: 3 })
  const next = withNamedInstead(after, Object.values(STORIES), said)
  expect(names.filter((_, at) => next.stories[at]!.shapes.length > 0)).toEqual(coming)
  // In the second row the moon uses up the one added clip, so 1 becomes 0.
  expect(next.added).toBe(0)
})
