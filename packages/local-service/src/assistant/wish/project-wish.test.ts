/*
 * Replays whole conversations from their first message and checks the plan, card or answer that
 * comes last. A message headed by a project's id and version concerns that one clip, unless its
 * words want more clips or ask a question; one without the header speaks of all clips again.
 */
import { expect, test } from 'vitest'

import { converse, planIn } from '../answers/testing/bread-talk.ts'

test('more clips can be asked for beside a project, about what was asked for before', () => {
  const header = 'About «Bread» (project clip, version 1):\n'
  const made = ['3 clips about bread', 'start']
  expect(planIn(converse([...made, `${header}make 2 more clips`]))).toBe(
    '2 more clips about bread, 9:16',
  )
  // "2 more" names no topic, so the plan has to take "bread" from the first request and not
  // "Crumbs" from the headline changed in between.
  const changed = [...made, `${header}another headline: “Crumbs”`, 'start', `${header}2 more`]
  expect(planIn(converse(changed))).toBe('2 more clips about bread, 9:16')
})

test('a question beside a project is answered', () => {
  const asked = 'About «Bread» (project clip, version 1):\nhow much have I spent so far?'
  expect(converse(['3 clips about bread', 'start', asked]).text).toMatch(/^You have spent 30/)
})

test('a clip that is open is made in another shape, and no others with it', () => {
  const header = 'About «Bread» (project clip, version 1):\n'
  const { card } = converse(['3 clips about bread', 'start', `${header}make it square`])
  expect(card).toMatchObject({
    summary: '“Bread”, square, in place of the one that you have',
    brief: { outputs: 1, baseProject: null, clips: [{ projectId: 'clip', becomes: 'changed' }] },
  })
})

test('what is written after words about one project concerns all clips again', () => {
  const header = 'About «Bread» (project clip, version 1):\n'
  const made = ['a clip about bread, 15 seconds long', 'start']
  const plan = '“Bread”, about 25 seconds long, 9:16'
  for (const said of [['make it longer'], ['another headline: “Crumbs”', 'start']]) {
    // The first words go under the header and the rest without one, so the plan for one clip is
    // still open in the first case and already started in the second.
    const [about = '', ...then] = said
    const messages = [...made, `${header}${about}`, ...then, '25 seconds, please']
    expect(planIn(converse(messages))).toBe(plan)
  }
})

test('an open offer for one project holds up nobody who writes of something else', () => {
  const about = 'About «Bread» (project clip, version 1):\nanother headline: “Crumbs”'
  const made = ['3 clips about bread', 'start', about]
  expect(planIn(converse([...made, 'one more clip about the oven']))).toBe(
    '1 more clip about the oven, 9:16',
  )
  // Refusing the plan for one clip must not bring its headline up again.
  expect(converse([...made, 'no']).text).not.toMatch(/headline/)
})
