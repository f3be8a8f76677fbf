import { expect, test } from 'vitest'
import { page } from 'vitest/browser'

import {
  type ClipsStudio,
  ClipsStudioContext,
  type SourceRangePick,
} from '../../clip-tools/studio/index.ts'
import { buildCollectionResults } from '../../features/collection-results/index.ts'
import { testProject } from '../../features/collection-results/testing/test-projects.ts'
import type { NewMoment } from '../../foundation/api/index.ts'
import { dismissToasts, mountCollection } from '../testing/mount-collection.tsx'
import { MomentsSection } from './moments-section.tsx'

const momentOf = (title: string, changes: object = {}) => ({
  momentId: title,
  title,
  origin: 'AUTO',
  startMs: 1000,
  endMs: 2000,
  score: null,
  ...changes,
})

function mountMoments(initial: ReturnType<typeof momentOf>[]) {
  const service = {
    moments: initial,
    picks: [] as SourceRangePick[],
    clips: [] as unknown[],
    refuses: false,
  }
  const answer = async (moments = service.moments) => {
    if (service.refuses) throw new Error('offline')
    service.moments = moments
    return { id: 'highlight', mediaId: 'source', status: 'READY', moments }
  }
  const studio = {
    film: { mediaId: 'source' },
    canCreate: true,
    pickSourceRange: (pick: SourceRangePick) => service.picks.push(pick),
  } as unknown as ClipsStudio
  mountCollection(
    <ClipsStudioContext value={studio}>
      <MomentsSection
        collectionId="trip"
        clips={buildCollectionResults([testProject('a')]).clips}
        isHidden={false}
      />
    </ClipsStudioContext>,
    {
      getCollectionContext: () => ({
        createClip: async (_id: string, clip: unknown) => service.clips.push(clip),
      }),
      getHighlightsContext: () => ({
        findOfMedia: () => answer(),
        addMoment: (_id: string, moment: NewMoment) =>
          answer([...service.moments, momentOf('new', { ...moment, origin: 'CUSTOM' })]),
        deleteMoment: (_id: string, id: string) =>
          answer(service.moments.filter(({ momentId }) => momentId !== id)),
      }),
    },
  )
  return service
}

const card = (name: string) => page.getByRole('article', { name, exact: true })
const button = (name: string) => page.getByRole('button', { name })

test('a moment of a clip’s length becomes a clip, once', async () => {
  const service = mountMoments([
    momentOf('Tram', { score: 89.9 }),
    momentOf('Blink', { endMs: 1999 }),
    momentOf('Tour', { endMs: 181_001 }),
  ])
  await expect.element(card('Tram').getByText('Good')).toBeVisible()
  for (const name of ['Blink', 'Tour']) {
    await expect.element(button(`Use this moment ${name}`)).toBeDisabled()
  }
  await button('Use this moment Tram').click()
  await expect.element(button('In your clips Tram')).toBeDisabled()
  expect(service.clips).toEqual([{ mediaId: 'source', startMs: 1000, endMs: 2000, title: 'Tram' }])
})

test.for([
  ['CUSTOM', ['new']],
  ['AUTO', ['Tram', 'new']],
] as const)('changing a %s moment leaves %o', async ([origin, ids]) => {
  const service = mountMoments([momentOf('Tram', { origin })])
  await button('Watch Tram').click()
  expect(service.picks).toMatchObject([
    { range: { startTime: 1, endTime: 2 }, requireChanges: true },
  ])
  service.picks[0]!.onPick({ startTime: 3, endTime: 3.499 })
  await expect.element(page.getByText(/^A moment lasts between half a second/)).toBeVisible()
  service.picks[0]!.onPick({ startTime: 3, endTime: 3.5 })
  await expect.poll(() => service.moments.map(({ momentId }) => momentId)).toEqual(ids)
  expect(service.moments.at(-1)).toMatchObject({ title: 'Tram', startMs: 3000, endMs: 3500 })
})

test('fifty moments of one’s own are the limit', async () => {
  const service = mountMoments(
    Array.from({ length: 50 }, (_, index) => momentOf(`${index}`, { origin: 'CUSTOM' })),
  )
  await button('Add a moment').click()
  await expect.element(page.getByText(/^You can keep up to 50 moments/)).toBeVisible()
  expect(service.picks).toEqual([])
})

test('a moment whose deletion fails comes back', async () => {
  const service = mountMoments([momentOf('Tram', { origin: 'CUSTOM' })])
  await button('Options for Tram').click()
  await page.getByRole('menuitem', { name: 'Delete moment' }).click()
  await expect.element(button('Undo')).toBeVisible()
  expect(card('Tram').query()).toBeNull()
  service.refuses = true
  dismissToasts()
  await expect.element(page.getByText("We couldn't delete the moment")).toBeVisible()
  await expect.element(card('Tram')).toBeVisible()
})
