/*
 * Checks the grouping and the order of sidebar rows through buildSidebarSections and treeRowsOf
 * together, then the choice of one collection for each conversation. The dates sit right at the
 * edges of the groups, measured from a fixed present.
 */
import { expect, test } from 'vitest'

import type { Collection, FolderView } from '../library/index.ts'
import { buildSidebarSections, oneOfEachConversation } from './sidebar-sections.ts'
import { treeRowsOf } from './tree-rows.ts'

/**
 * Months count from zero, so this is 20 June at 15:00 local time.
 */
const NOW = new Date(2026, 5, 20, 15, 0)

/**
 * Text that is no date becomes "Invalid Date" here, which parses to NaN later on.
 */
function collection(id: string, createdAt: Date | string, conversationId: string | null = null) {
  return { id, createdAt: new Date(createdAt).toString(), conversationId } as Collection
}

test('loose projects are grouped by day, with the folders after those of today', () => {
  const rows = treeRowsOf(
    buildSidebarSections({
      projects: [
        collection('just now', NOW),
        collection('first of today', new Date(2026, 5, 20)),
        collection('last of yesterday', new Date(2026, 5, 19, 23, 59)),
        collection('a week ago', new Date(2026, 5, 13)),
        collection('older', new Date(2026, 5, 12, 23, 59)),
        collection('undated', 'no date'),
        collection('filed', NOW),
        collection('hidden', NOW),
      ],
      folders: [
        { id: 'open', isOpen: true },
        { id: 'closed', isOpen: false },
      ] as FolderView[],
      folderOf: new Map([
        ['filed', 'open'],
        ['hidden', 'closed'],
      ]),
      now: NOW,
    }),
  )
  // Joining the keys checks content and order at once. The project in the closed folder must be
  // missing.
  expect(rows.map(({ key }) => key).join(', ')).toBe(
    [
      'heading:today, just now, first of today',
      'heading:folders, open, filed, closed',
      'heading:lastWeek, last of yesterday, a week ago',
      'heading:older, older, undated',
    ].join(', '),
  )
})

test('a conversation shows as its newest collection', () => {
  const made = [
    collection('new', NOW, 'talk'),
    collection('old', NOW, 'talk'),
    collection('a', NOW),
    collection('b', NOW),
  ]
  expect(oneOfEachConversation(made).map(({ id }) => id)).toEqual(['new', 'a', 'b'])
})
