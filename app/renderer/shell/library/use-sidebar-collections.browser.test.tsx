/*
 * Mounts the hook over a held library of thirty names, loads the list page by page, and then
 * watches which page numbers the polling asks for while one collection is still building.
 */
import { expect, test } from 'vitest'

import { mountScreen } from '../../testing/mount-screen.tsx'
import { createHeldLibrary } from '../testing/held-library.ts'
import { useSidebarCollections } from './use-sidebar-collections.ts'

test('while a project is being made, only its own page of a long list is asked for again', async () => {
  const names = Array.from({ length: 30 }, (_, index) => `walk ${index}`)
  const { domain } = createHeldLibrary({ '': names })
  const collections = domain.getCollectionContext()
  const { getCollections } = collections
  const asked: number[] = []
  // The count includes the request being answered: the three first reads leave it at 3, so `walk
  // 25` is BUILDING, and the fourth finds it COMPLETED.
  const isMade = () => asked.length > 3
  collections.getCollections = async (query = {}) => {
    asked.push(query.page!)
    const answer = await getCollections(query)
    const status = isMade() ? 'COMPLETED' : 'BUILDING'
    const elements = answer.elements.map((one) => (one.id === 'walk 25' ? { ...one, status } : one))
    return { ...answer, elements } as typeof answer
  }
  let list!: ReturnType<typeof useSidebarCollections>
  function Probe() {
    list = useSidebarCollections()
    return null
  }
  mountScreen(<Probe />, domain)
  // With 12 to a page, `walk 25` lands on page 2, the last one, which holds 24 to 29.
  for (const count of [12, 24, 30]) {
    await expect.poll(() => list.collections).toHaveLength(count)
    if (list.hasNextPage) await list.fetchNextPage()
  }
  await expect.poll(() => list.collections[25]!.status).toBe('COMPLETED')
  expect(asked).toEqual([0, 1, 2, 2])
  expect(list.collections.map(({ id }) => id)).toEqual(names)
})
