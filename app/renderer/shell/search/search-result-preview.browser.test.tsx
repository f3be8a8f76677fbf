/*
 * Mounts the preview with a project that is marked as failed and no longer generating, the case in
 * which a status based on isGenerating alone would read as ready.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'

import { mountScreen } from '../../testing/mount-screen.tsx'
import type { SidebarItem } from '../library/index.ts'
import { createHeldLibrary } from '../testing/held-library.ts'
import { SearchResultPreview } from './search-result-preview.tsx'

test('a project that could not be made is not called ready', async () => {
  const project: SidebarItem = {
    id: 'walk',
    name: 'walk',
    isGenerating: false,
    isFailed: true,
    createdAt: '2026-06-01T12:00:00.000Z',
    modifiedAt: '2026-06-01T12:00:00.000Z',
    thumbnailUrl: null,
    content: null,
  }
  const result = { kind: 'project' as const, id: 'walk', title: 'walk', href: '/walk', project }
  mountScreen(<SearchResultPreview result={result} />, createHeldLibrary({}).domain)
  await expect.element(page.getByText('Couldn’t be made')).toBeVisible()
  // query() looks once without waiting, which is enough because the line before has already waited
  // for the status to be drawn.
  expect(page.getByText('Ready').query()).toBeNull()
})
