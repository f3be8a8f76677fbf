/*
 * Runs each text through brandLinkOf and its result through brandLinkSiteOf, and compares both at
 * once.
 */
import { expect, test } from 'vitest'

import { brandLinkOf, brandLinkSiteOf } from './brand-links.ts'

test.each([
  ['\uFEFF example.com', 'https://example.com', null],
  ['HTTP://m.youtube.com/watch?v=1 look', 'https://m.youtube.com/watch?v=1', 'YouTube'],
  ['notvimeo.com', 'https://notvimeo.com', null],
  ['javascript:alert(document.title)', null, null],
  ['word', null, null],
])('%j as a link', (text, link, site) => {
  expect([brandLinkOf(text), link && brandLinkSiteOf(link)]).toEqual([link, site])
})
