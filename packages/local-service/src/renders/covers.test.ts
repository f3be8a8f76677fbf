import { expect, test } from 'vitest'

import type { StoredProject } from '../projects/stored-project.ts'
import { createCovers } from './covers.ts'

test.each<[string, Partial<StoredProject>, boolean]>([
  ['was just made', { headRevision: 1 }, false],
  ['has letters that its first picture lacks', { headRevision: 1, hasPlainCover: true }, true],
  ['was changed', { headRevision: 2 }, true],
])('a clip that %s gets another picture: %j', (_, project, isDrawn) => {
  const planned: unknown[] = []
  let tell = (_project: StoredProject): void => {}
  createCovers({
    store: { table: () => ({ all: () => [], put: (id: string) => ({ projectId: id }) }) },
    projects: { onRevision: (listener: typeof tell) => void (tell = listener) },
    jobs: { run: (name: string) => planned.push(name) },
  } as unknown as Parameters<typeof createCovers>[0])
  tell({ userId: 'sam', projectId: 'clip', ...project } as StoredProject)
  expect(planned).toHaveLength(isDrawn ? 1 : 0)
})
