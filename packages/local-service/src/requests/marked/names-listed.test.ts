import type { MarkedPassage } from '@kavrix/request-reader'
import { expect, test } from 'vitest'

import { withWholeList } from './names-listed.ts'

/** What counts for a story, where only the last name of a text is marked */
function namesIn(text: string, last: string): string[] {
  const start = text.lastIndexOf(last)
  const marked: MarkedPassage = { mark: 'wanted', text: last, start, likelihood: 1, contrary: 0 }
  return withWholeList([marked], text).map((each) => each.text)
}

test.each([
  ['20 seconds each for the hike and the storm', 'the storm', ['the hike', 'the storm']],
  ['15s each for hike, storm and fax', 'fax', ['hike', 'storm', 'fax']],
  ['upright clips for TikTok and the storm', 'the storm', ['the storm']],
  ['two for my mum about the storm', 'the storm', ['the storm']],
  [`about ${'the hike, '.repeat(40)}5 of them, 1 for the storm`, 'the storm', ['the storm']],
])('of “%s”, all names of a list count for the same', (text, last, names) => {
  expect(namesIn(text, last)).toEqual(names)
})
