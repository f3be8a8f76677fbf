import { expect, test } from 'vitest'

import {
  collectionsPageSchema,
  creditBalanceSchema,
  foldersSchema,
  mediaLibraryPageSchema,
  projectsPageSchema,
} from '@kavrix/service-records'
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
