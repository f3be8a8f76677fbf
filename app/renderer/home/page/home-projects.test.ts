import { expect, test } from 'vitest'

import { filterHomeProjects, homeProjectHref } from './home-projects.ts'

test('the search ignores case and blanks, and the recent tab holds the eight newest', () => {
  const tiles = Array.from({ length: 10 }, (_, day) => ({
    title: `Episode ${day}`,
    updatedAt: `2026-01-1${day}`,
  }))
  expect(filterHomeProjects(tiles, 'recent', '')).toEqual(tiles.slice(2).toReversed())
  expect(filterHomeProjects(tiles, 'mine', '')).toEqual(tiles)
  expect(filterHomeProjects(tiles, 'mine', ' EPISODE 3 ')).toEqual([tiles[3]])
})

test('a project opens among its results, and by itself where it has none', () => {
  const project = { projectId: 'recap' }
  expect(homeProjectHref({ ...project, collectionId: 'trips' }, 'en')).toBe(
    '/collection/trips?clip=recap',
  )
  expect(homeProjectHref(project, 'en')).toBe('/projects/recap')
})
