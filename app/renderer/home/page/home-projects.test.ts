import { expect, test } from 'vitest'

import { filterHomeProjects } from './home-projects.ts'

test('the search ignores case and blanks, and the recent tab holds the eight newest', () => {
  const tiles = Array.from({ length: 10 }, (_, day) => ({
    title: `Episode ${day}`,
    updatedAt: `2026-01-1${day}`,
  }))
  expect(filterHomeProjects(tiles, 'recent', '')).toEqual(tiles.slice(2).toReversed())
  expect(filterHomeProjects(tiles, 'mine', '')).toEqual(tiles)
  expect(filterHomeProjects(tiles, 'mine', ' EPISODE 3 ')).toEqual([tiles[3]])
})
