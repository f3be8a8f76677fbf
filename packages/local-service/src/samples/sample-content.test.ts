import type { TextClip } from '@kavrix/editor-document'
import {
  agentRunSchema,
  catalogPageSchema,
  conversationAnswerSchema,
  mediaTranscriptSchema,
  collectionsPageSchema,
  creditBalanceSchema,
  foldersSchema,
  mediaLibraryPageSchema,
  projectsPageSchema,
} from '@kavrix/service-records'
import { expect, test } from 'vitest'

import { openClip } from '../testing/test-documents.ts'
import { startTestService } from '../testing/test-service.ts'

test('a new account starts with content that the page can show', async () => {
  await using service = await startTestService()
  const { ask } = await service.signIn()

  const { balance } = await ask(creditBalanceSchema, 'GET', 'credits')
  const { folders } = await ask(foldersSchema, 'GET', 'folders')
  const { collections } = await ask(collectionsPageSchema, 'GET', 'collections')
  const { media } = await ask(mediaLibraryPageSchema, 'GET', 'media?contentKind=VIDEO')
  const { projects } = await ask(projectsPageSchema, 'GET', 'projects?limit=100')
  const counts = [balance, folders.length, collections.length, media.length, projects.length]
  expect(Math.min(...counts)).toBeGreaterThan(1)

  const poster = await fetch(projects[0]!.posterUrl!)
  expect([poster.status, poster.headers.get('content-type')]).toEqual([200, 'image/jpeg'])
  const shortest = media.toSorted((left, right) => left.sizeBytes - right.sizeBytes)[0]!
  const video = await fetch(shortest.playback!.url, { headers: { range: 'bytes=4-7' } })
  expect(await video.text()).toBe('ftyp')
})

test('every sample has what the clip tools need: a run, captions, a headline and faces', async () => {
  await using service = await startTestService()
  const client = await service.signIn()
  const { ask } = client
  const { projects } = await ask(projectsPageSchema, 'GET', 'projects?limit=100')
  const samples = projects.filter(({ originRunId }) => originRunId)
  const captionStyles = await ask(catalogPageSchema, 'GET', 'catalog/caption-style')
  const presetIds = captionStyles.items.map(({ itemId }) => String(itemId))
  const layouts = new Map<string, unknown[]>()
  for (const project of samples) {
    const run = await ask(agentRunSchema, 'GET', `agentruns/${project.originRunId}`)
    expect(run.projectIds[Number(project.originOutput) - 1]).toBe(project.projectId)
    const told = await ask(
      conversationAnswerSchema,
      'GET',
      `assistant/conversations/${run.origin.id}`,
    )
    expect(told.projects).toHaveProperty(project.projectId)
    const mediaId = run.brief.media[0]!
    const { status } = await ask(mediaTranscriptSchema, 'GET', `media/${mediaId}/transcript`)
    expect(status).toBe('COMPLETED')

    const { composition, shots, detections } = await openClip(client, project)
    const row = composition.timeline.layers.find(({ id }) => id === project.hook?.layerId)
    const [headline] = row!.clips as TextClip[]
    expect(headline!.id).toBe(project.hook?.clipId)
    expect(headline!.text.value.replaceAll('\n', ' ')).toBe(project.title)
    expect(presetIds).toContain(composition.captions!.presetId)
    const [firstWord] = composition.captions!.transcripts[mediaId]!
    expect((shots[0]!.contentInTicks - firstWord!.endTicks) / 705_600_000).toBeLessThan(2)
    for (const { transform, crop } of shots.flatMap((shot) => [
      shot,
      ...(shot.layout?.cells ?? []),
    ])) {
      const shown = (16 * (1 - crop!.left - crop!.right)) / (9 * (1 - crop!.top - crop!.bottom))
      expect(transform.width / transform.height, 'nobody is stretched').toBeCloseTo(shown)
    }
    expect(detections.tracks).not.toHaveLength(0)
    layouts.set(
      project.title,
      shots.map(({ layout }) => layout?.presetId),
    )
  }
  expect(layouts.get('Cut the first ten minutes')).toEqual(['2', '5', '10'])
  expect(layouts.get('Keep the jump, cut the walk')).toEqual(['3'])
  expect(new Set(samples.map(({ analysis }) => analysis?.hook?.score)).size).toBeGreaterThan(3)
  expect(samples.filter(({ collectionId }) => !collectionId)).toHaveLength(1)
})

test('lists come in pages that hold every row once', async () => {
  await using service = await startTestService()
  const { ask } = await service.signIn()
  const list = async (query: Record<string, string>) => {
    const path = `projects?${new URLSearchParams(query)}`
    const { projects, nextCursor } = await ask(projectsPageSchema, 'GET', path)
    return { ids: projects.map(({ projectId }) => projectId), nextCursor }
  }
  const seen: string[] = []
  let cursor: string | null | undefined = ''
  do {
    const page: Awaited<ReturnType<typeof list>> = await list({ limit: '3', cursor })
    seen.push(...page.ids)
    cursor = page.nextCursor
  } while (cursor)
  expect(seen).toEqual((await list({ limit: '100' })).ids)
})
