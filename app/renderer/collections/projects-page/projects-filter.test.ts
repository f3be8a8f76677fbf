import { describe, expect, test } from 'vitest'

import type { SidebarItem } from '../../shell/library/index.ts'
import { filterProjects, searchProjects } from './projects-filter.ts'

const NOW = Date.parse('2026-06-30T12:00:00.000Z')

const itemOf = (name: string, modifiedAt = '2026-06-30T11:00:00.000Z', clips = 0) =>
  ({ id: name, name, modifiedAt, content: { clips, hasEditedVideo: clips === 0 } }) as SidebarItem

const namesOf = (items: readonly SidebarItem[]) => items.map(({ name }) => name)

describe('the search', () => {
  const search = { search: '', date: 'all', sort: 'edited_desc', now: NOW, locale: 'es' } as const
  const items = [
    itemOf('Zebra', 'no date'),
    itemOf('Ángel', '2026-06-22T12:00:00.000Z'),
    itemOf('Baile', '2026-06-30T11:59:00.000Z'),
    itemOf('Nube', '2026-06-23T12:00:00.000Z'),
  ]

  test.each([
    [{}, ['Baile', 'Nube', 'Ángel', 'Zebra']],
    [{ sort: 'name_asc' }, ['Ángel', 'Baile', 'Nube', 'Zebra']],
    [{ sort: 'name_desc' }, ['Zebra', 'Nube', 'Baile', 'Ángel']],
    [{ date: '7d' }, ['Baile', 'Nube']],
    [{ date: '24h' }, ['Baile']],
    [{ search: ' B' }, ['Baile', 'Nube', 'Zebra']],
  ] as const)('%o', (change, expected) => {
    expect(namesOf(searchProjects(items, { ...search, ...change }))).toEqual(expected)
  })
})

test('a kind and a folder let through what belongs to both', () => {
  const items = [itemOf('clips', undefined, 4), itemOf('edit'), itemOf('filed', undefined, 2)]
  const unknown = { ...itemOf('unknown'), content: null }
  const place = { folderId: null, parentOf: new Map([['filed', 'folder']]), isSearching: false }
  const shown = (change: Partial<Parameters<typeof filterProjects>[1]>) =>
    namesOf(filterProjects([...items, unknown], { kind: 'all', ...place, ...change }))

  expect(shown({})).toEqual(['clips', 'edit', 'unknown'])
  expect(shown({ isSearching: true })).toEqual(['clips', 'edit', 'filed', 'unknown'])
  expect(shown({ folderId: 'folder', isSearching: true })).toEqual(['filed'])
  expect(shown({ kind: 'clips' })).toEqual(['clips'])
  expect(shown({ kind: 'edited' })).toEqual(['edit'])
})
