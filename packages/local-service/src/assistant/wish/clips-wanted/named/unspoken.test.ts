/*
 * Checks which finished clips a correction of an open plan pins with the fate 'stays': naming one
 * finished clip pins the others, while wording that may reach further pins none.
 */
import type { KnownStory } from '@kavrix/request-reader'
import { expect, test } from 'vitest'

import { readingOf } from '../../../../requests/index.ts'
import { withUnspokenPlanned } from './unspoken.ts'

const storyOf = (said: string, there: KnownStory['there']): KnownStory => ({
  there,
  planned: ['upright'],
  gone: [],
  said,
})
/**
 * With no shapes there, the van counts as unfinished, so it is never pinned, and naming it alone
 * pins nothing.
 */
const STORIES = {
  ring: storyOf('He lost his wedding ring in the dough.', ['upright']),
  roof: storyOf('The roof nearly finished us.', ['wide']),
  van: storyOf('My daughter painted the van.', []),
}

test.each([
  ['why is the ring gone', ['roof']],
  ['the ring was better upright', ['roof']],
  ['only the ring', []],
  ['the ring one wide, the others square', []],
  ['take the harbour out, and keep the ring', []],
  ['the van upright', []],
])('by %j, only %j surely stay as they are planned', (text, staying) => {
  const said = readingOf(text, { state: 'made', form: 'clips', count: 2 })
  const known = withUnspokenPlanned(Object.values(STORIES), said)
  // Keys and values of STORIES share one order, so a place in the result finds its name.
  const names = Object.keys(STORIES).filter((_, at) => known[at]!.fate === 'stays')
  expect(names).toEqual(staying)
})
