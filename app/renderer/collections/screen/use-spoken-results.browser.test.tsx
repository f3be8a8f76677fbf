/*
 * Mounts a plain list over a stubbed projects service and checks what reading the clips' documents
 * adds to them: an excerpt that the search can match and a range that the sort can use. The list
 * prints both outcomes as one sentence, so a single text match covers order and search.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'

import { speechOf, spokenClip } from '../../clip-tools/testing/spoken-clip.ts'
import {
  buildCollectionResults,
  matchesResultSearch,
  sortClipResults,
} from '../../features/collection-results/index.ts'
import { testProject } from '../../features/collection-results/testing/test-projects.ts'
import type { Domain, Project } from '../../foundation/api/index.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'
import { useSpokenResults } from './use-spoken-results.ts'

/**
 * Tram's range below starts at 10, so "yellow" falls within Tram alone.
 */
const SPEECH = speechOf({
  10: 'the old yellow line',
  20: 'over the river',
  30: 'warm custard tarts',
})
/**
 * Listed out of order on purpose: Café comes first here but starts at 30, so it must end up behind
 * Tram (10) and Bridge (20).
 */
const RANGES: Record<string, [number, number]> = {
  Café: [30, 33],
  Tram: [10, 12],
  Bridge: [20, 23],
}
/**
 * "Unreadable" has no entry in RANGES and is expected last, behind the clips with a known place.
 */
const RESULTS = buildCollectionResults([
  ...Object.keys(RANGES).map((id) => testProject(id)),
  testProject('Unreadable'),
])

function List() {
  const { spokenResults } = useSpokenResults(RESULTS, true)
  const ordered = sortClipResults(spokenResults.clips, 'video')
  const found = ordered.filter((result) => matchesResultSearch(result, 'yellow'))
  const namesOf = (results: typeof ordered) => results.map(({ title }) => title).join(', ')
  return <p>{`In order: ${namesOf(ordered)}. Yellow: ${namesOf(found)}.`}</p>
}

test('clips are found by what is said in them and follow the order of their video', async () => {
  const projects = {
    get: async (projectId: string) =>
      ({
        projectId,
        headRevision: 1,
        document: { url: projectId, expiresAt: '2999-01-01' },
      }) as Project,
    readDocument: async (id: string) => spokenClip(SPEECH, RANGES[id]!),
  }
  mountScreen(<List />, { getProjectsContext: () => projects } as unknown as Domain)
  await expect
    .element(page.getByText('In order: Tram, Bridge, Café, Unreadable. Yellow: Tram.'))
    .toBeVisible()
})
