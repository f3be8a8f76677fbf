import { expect, test } from 'vitest'

import { withPartedRefusals } from './parted-refusals.ts'

test.each([
  ['the operation and Harold', ['the operation', 'Harold']],
  ['rent, taxes, and the old boat', ['rent', 'taxes', 'the old boat']],
  ['where he falls and cries', ['where he falls and cries']],
  ['this and that', ['this and that']],
])('who refuses "%s" refuses %j', (text, parts) => {
  const passage = { mark: 'unwanted', text, start: 8, likelihood: 1, contrary: 0 } as const
  const parted = withPartedRefusals([passage])
  expect(parted.map((each) => each.text)).toEqual(parts)
  for (const each of parted) expect(text.indexOf(each.text)).toBe(each.start - 8)
  expect(withPartedRefusals([{ ...passage, mark: 'wanted' }])).toHaveLength(1)
})
