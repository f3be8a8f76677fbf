import { randomBytes } from 'node:crypto'

import { afterAll, beforeAll, expect, test, vi } from 'vitest'

import type { Domain } from './domain.ts'
import { startTestService, type TestService } from './testing/signed-in-domain.ts'
import { exchangeOverFetch } from './testing/storage-over-fetch.ts'
import { createResumableUploads } from './uploads/resumable-uploads.ts'

let service: TestService
let domain: Domain

beforeAll(async () => {
  service = await startTestService()
  domain = await service.signIn('sam@kavrix.test')
})
afterAll(() => service.stop())

test('a session outlives its access token and ends with its refresh token', async () => {
  const visitor = await service.signIn('visitor@kavrix.test')
  const users = visitor.getUsersContext()
  await service.control('expire-tokens')

  await expect(Promise.all([users.me(), users.me(), users.me()])).resolves.toMatchObject([
    { email: 'visitor@kavrix.test', socialNetworks: { tiktok: null } },
    {},
    {},
  ])

  const session = visitor.getSessionContext().fetchMe()!
  await visitor.getSessionContext().remove()
  visitor.getSessionContext().create(session)
  await service.control('expire-tokens')
  await expect(users.me()).rejects.toMatchObject({ status: 401 })
  expect(visitor.getSessionContext().fetchMe()).toBeNull()
})

test('live events go on after the last one seen when their stream ends', async () => {
  const leaving = new AbortController()
  const balances: number[] = []
  const onOpen = vi.fn()
  const publish = (balance: number) =>
    service.control('events', {
      email: 'sam@kavrix.test',
      type: 'credits.changed',
      data: { balance, held: 0 },
    })
  const run = domain.getUsersContext().events({
    signal: leaving.signal,
    onOpen,
    onEvent: ({ type, data }) => type === 'credits.changed' && balances.push(data.balance),
  })

  await vi.waitFor(() => expect(onOpen).toHaveBeenCalledOnce())
  await publish(1)
  await vi.waitFor(() => expect(balances).toEqual([1]))
  await service.control('end-streams')
  await publish(2)
  await publish(3)
  await vi.waitFor(() => expect(balances).toEqual([1, 2, 3]), 10_000)
  expect(onOpen).toHaveBeenCalledTimes(2)
  leaving.abort()
  await run
})

test('a file arrives whole over a connection that was cut', async () => {
  const media = domain.getMediaContext()
  const uploads = createResumableUploads({
    exchange: exchangeOverFetch,
    surroundings: {
      isOnline: () => true,
      isVisible: () => true,
      untilOnline: async () => {},
      wait: async () => {},
    },
  })
  const bytes = randomBytes(300_000)
  const file = new Blob([bytes])
  const [ticket] = await media.createUploads({
    files: [
      {
        fileName: 'notes.bin',
        contentType: 'application/octet-stream',
        sizeBytes: file.size,
        contentHash: 'a'.repeat(32),
        probe: null,
      },
    ],
  })
  if (!ticket || ticket.alreadyUploaded) throw new Error('The service gave no upload')

  await service.control('interruptions', { method: 'PUT', path: 'media/', cutAfterBytes: 90_000 })
  const sessionUrl = await uploads.startResumableSession(ticket)
  const wasReconnecting = vi.fn()
  await uploads.uploadResumable(file, sessionUrl, {
    chunkSize: { initialBytes: 120_000, minBytes: 1_000, maxBytes: 120_000 },
    onProgress: ({ isReconnecting }) => isReconnecting && wasReconnecting(),
  })
  expect(wasReconnecting).toHaveBeenCalled()

  const { mediaId } = ticket.media
  const stored = await media.completeUpload(mediaId)
  expect(await media.rename(mediaId, 'Notes')).toMatchObject({ mediaId, name: 'Notes' })
  const key = stored.url!.replace(/^http:\/\/[^/]+/, 'gs:/')
  const { [key]: signed } = await media.resolve([key, key])
  const storedBytes = await (await fetch(signed!.url)).arrayBuffer()
  expect(bytes.equals(new Uint8Array(storedBytes))).toBe(true)

  await media.remove(mediaId)
  await expect(media.retryTranscoding(mediaId)).rejects.toMatchObject({ name: 'MediaError' })
})

test('an edit goes from draft to head, and a late save is told so', async () => {
  const projects = domain.getProjectsContext()
  const [{ projectId, headRevision } = { projectId: '', headRevision: 0 }] = (await projects.list())
    .projects
  const { document } = await projects.get(projectId)
  const edited = JSON.stringify(await projects.readDocument(document.url))

  const draft = await projects.openDraft(projectId, headRevision)
  expect(Date.parse(draft.servedAt!)).toBeGreaterThan(0)
  await projects.putDraft(draft.upload, edited)
  const kept = await projects.readDraft(projectId, draft.sessionId)
  expect(JSON.stringify(await projects.readDocument(kept.document.url))).toBe(edited)
  const promotion = { baseRevision: headRevision, kind: 'SAVE' } as const
  const saved = await projects.promoteDraft(projectId, draft.sessionId, promotion)
  expect(saved.headRevision).toBeGreaterThan(headRevision)

  const late = expect.objectContaining({ name: 'ProjectHeadMovedError', projectId })
  await expect(projects.createRevision(projectId, headRevision)).rejects.toEqual(late)
  const next = await projects.createRevision(projectId, saved.headRevision)
  await projects.uploadRevisionDocument(next.upload, edited)
  await projects.commitRevision(projectId, next.revision, 'CHECKPOINT')
  await projects.restoreRevision(projectId, headRevision, next.revision)
  expect((await projects.revisions(projectId)).map(({ revision }) => revision)).toContain(
    next.revision,
  )

  await expect(projects.revision(projectId, 999)).rejects.toMatchObject({
    name: 'ProjectRevisionNotFoundError',
  })
  await expect(projects.readDraft(projectId, 'gone')).rejects.toMatchObject({
    name: 'ProjectDraftNotFoundError',
  })
})

test('collections move between folders and lose their projects', async () => {
  const collections = domain.getCollectionContext()
  const { elements } = await collections.getCollections({ search: '  ' })
  const [collection] = elements
  const folder = await collections.createLibraryFolder('Clients')
  await collections.setCollectionLibraryFolder(collection!.id, folder.id)
  await collections.renameCollection(collection!.id, 'Launch')

  expect(await collections.getLibraryFolders()).toContainEqual(
    expect.objectContaining({ id: folder.id, name: 'Clients', collectionIds: [collection!.id] }),
  )
  const inFolder = await collections.getCollections({ libraryFolderId: folder.id })
  expect(inFolder).toMatchObject({ totalPages: 1, elements: [{ name: 'Launch' }] })

  const summaries = domain.getProjectContext()
  const [project] = (await summaries.getProjects({ folderId: collection!.id })).elements
  expect(await summaries.updateProject(project!.id, { name: 'Best of' })).toMatchObject({
    name: 'Best of',
    folderId: collection!.id,
  })
  await collections.deleteProject(collection!.id, project!.id)
  await expect(summaries.getProjectById(project!.id)).rejects.toMatchObject({
    name: 'ProjectNotFoundError',
  })
})
