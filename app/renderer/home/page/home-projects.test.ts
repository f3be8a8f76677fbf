import { expect, test } from 'vitest'

import { filterHomeProjects, homeProjectHref } from './home-projects.ts'

test('the search ignores case and blanks, the recent tab holds the eight newest, and neither what was replaced', () => {
  const tiles = Array.from({ length: 10 }, (_, day) => ({
    title: `Episode ${day}`,
    updatedAt: `2026-01-1${day}`,
  }))
  const replaced = { title: 'Episode 3', updatedAt: '2026-01-20', isEarlier: true }
  const all = [replaced, ...tiles]
  expect(filterHomeProjects(all, 'recent', '')).toEqual(tiles.slice(2).toReversed())
  expect(filterHomeProjects(all, 'mine', '')).toEqual(tiles)
  expect(filterHomeProjects(all, 'mine', ' EPISODE 3 ')).toEqual([tiles[3]])
})

test('a project opens among its results, and by itself where it has none', () => {
  const project = { projectId: 'recap' }
  expect(homeProjectHref({ ...project, collectionId: 'trips' }, 'en')).toBe(
    '/collection/trips?clip=recap',
  )
  expect(homeProjectHref(project, 'en')).toBe('/projects/recap')
})
