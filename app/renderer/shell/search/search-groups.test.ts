/*
 * Checks which entries a query finds and in what order, by flattening the groups to their ids. The
 * titles are Spanish, so 'sched', 'Appearance' and 'auto' occur in none of them and can match only
 * through words kept elsewhere.
 */
import { expect, test } from 'vitest'

import { buildSearchGroups, type DestinationResult, type ThemeResult } from './search-groups.ts'

const destinations = (['home', 'projects', 'calendar'] as const).map((id): DestinationResult => ({
  kind: 'navigate',
  id,
  title: `Ir a ${id}`,
  href: `/${id}`,
}))
const themes = (['light', 'dark', 'system'] as const).map((id): ThemeResult => ({
  kind: 'theme',
  id,
  title: `Tema ${id}`,
  isActive: false,
}))

/**
 * Folders are written with their count, so 'F2 2' also proves that a and b were counted through
 * folderOf. Of the four folders an empty query lists three.
 */
function found(query: string): string[] {
  const groups = buildSearchGroups({
    projects: [],
    folders: ['F1', 'F2', 'F3', 'F4'].map((name) => ({ id: name, name, isOpen: false })),
    folderOf: new Map([
      ['a', 'F2'],
      ['b', 'F2'],
    ]),
    destinations,
    themes,
    query,
    projectHref: () => '',
    foldersHref: '/projects',
  })
  return groups.flatMap(({ results }) =>
    results.map((result) =>
      result.kind === 'folder' ? `${result.id} ${result.count}` : result.id,
    ),
  )
}

// ' f2 ' and 'TEMA d' show that outer spaces and case make no difference.
test.each([
  ['', ['F1 0', 'F2 2', 'F3 0', 'home', 'projects', 'calendar', 'light', 'dark', 'system']],
  [' f2 ', ['F2 2']],
  ['sched', ['calendar']],
  ['Appearance', ['light', 'dark', 'system']],
  ['auto', ['system']],
  ['TEMA d', ['dark']],
])('"%s" finds what is named so, or known by an English word for it', (query, ids) => {
  expect(found(query)).toEqual(ids)
})
