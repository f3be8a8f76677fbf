/*
 * Drives the domain's contexts against a test service that is started once for the file, so
 * requests, answers and errors are checked from end to end. Most tests share one signed-in domain,
 * while those that expire or remove a session sign in a visitor of their own. Through
 * `service.control` a test causes what a client can't bring about by itself, such as expired
 * tokens, cut connections and ended streams. Nothing resets the service between tests, so data
 * changed by one test is still there for the next.
 */
import { randomBytes } from 'node:crypto'

import type { TurnEvent } from '@kavrix/service-records'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'

import type { Domain } from './domain.ts'
import { isConversationNotFound } from './services/assistant-context.ts'
import { startTestService, type TestService } from './testing/signed-in-domain.ts'
import { exchangeOverFetch } from './testing/storage-over-fetch.ts'
import { createResumableUploads } from './uploads/resumable-uploads.ts'

/**
 * Both are assigned in `beforeAll`, so code that runs while the tests are being collected must not
 * touch them, except inside a function that is called later.
 */
let service: TestService
let domain: Domain

beforeAll(async () => {
  service = await startTestService()
  domain = await service.signIn('sam@kavrix.test')
})
afterAll(() => service.stop())

// The visitor keeps the shared `domain` out of this test, which ends with its session gone.
test('a session outlives its access token and ends with its refresh token', async () => {
  const visitor = await service.signIn('visitor@kavrix.test')
  const users = visitor.getUsersContext()
  await service.control('expire-tokens')

  // Three calls meet the expired access token at the same moment, and all must succeed, so
  // renewals that run side by side must not spoil one another. The two empty objects match any
  // object, which leaves the address checked once.
  await expect(Promise.all([users.me(), users.me(), users.me()])).resolves.toMatchObject([
    { email: 'visitor@kavrix.test' },
    {},
    {},
  ])

  // The session object is held across `remove()` and then put back, so the client again has tokens
  // to try. With the access token expired and the refresh token ended, the next call must reject
  // with 401 and leave no stored session behind.
  const session = visitor.getSessionContext().fetchMe()!
  await visitor.getSessionContext().remove()
  visitor.getSessionContext().create(session)
  await service.control('expire-tokens')
  await expect(users.me()).rejects.toMatchObject({ status: 401 })
  expect(visitor.getSessionContext().fetchMe()).toBeNull()
})

test('a renewal whose answer is lost signs nobody out', async () => {
  const visitor = await service.signIn('visitor@kavrix.test')
  const users = visitor.getUsersContext()
  await service.control('expire-tokens')
  // A token request is far smaller than 1,000,000 bytes, so the limit doesn't truncate the request
  // itself; what goes missing is the answer.
  const path = 'authentication/token'
  await service.control('interruptions', { path, cutAfterBytes: 1_000_000 })
  await expect(users.me()).rejects.toMatchObject({ code: 'network' })

  // The failure before this was a network failure, not a refusal, so the session had to survive
  // it. The same context now renews and reads the user without a new sign-in.
  await expect(users.me()).resolves.toMatchObject({ email: 'visitor@kavrix.test' })
})

test('live events go on after the last one seen when their stream ends', async () => {
  const leaving = new AbortController()
  // Collects balances in order of arrival, so that one comparison shows a lost, repeated or
  // misplaced event.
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
    // Events of other types may arrive on the same stream and are passed over; the type check also
    // narrows `data` to the shape that has a balance.
    onEvent: ({ type, data }) => type === 'credits.changed' && balances.push(data.balance),
  })

  // Publishing waits for the open stream, so that the first event is received live and gives the
  // client a last seen event to go on from.
  await vi.waitFor(() => expect(onOpen).toHaveBeenCalledOnce(), 10_000)
  await publish(1)
  await vi.waitFor(() => expect(balances).toEqual([1]), 10_000)
  // Events 2 and 3 are published right after the stream ends, without waiting for a new one.
  // Ending with exactly [1, 2, 3] means that the client resumed after 1: starting over would
  // repeat 1, and starting at the present could miss 2.
  await service.control('end-streams')
  await publish(2)
  await publish(3)
  await vi.waitFor(() => expect(balances).toEqual([1, 2, 3]), 10_000)
  // One opening is the first connection and the other is the reconnection.
  expect(onOpen).toHaveBeenCalledTimes(2)
  // Aborting is what ends the subscription, and `run` must then resolve. If it rejected or kept
  // reconnecting, awaiting it would fail the test.
  leaving.abort()
  await run
})

test('a file arrives whole over a connection that was cut', async () => {
  const media = domain.getMediaContext()
  const uploads = createResumableUploads({
    exchange: exchangeOverFetch,
    surroundings: {
      // These fixed surroundings report a visible, online client and make each wait end at once,
      // so retries after the cut don't slow the test.
      isOnline: () => true,
      isVisible: () => true,
      untilOnline: async () => {},
      wait: async () => {},
    },
  })
  // Random bytes make a swapped, repeated or missing stretch show up in the final comparison,
  // which a file of equal bytes could hide.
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
  // Besides stopping early, this narrows the ticket to the variant that carries an upload target,
  // which the session start needs.
  if (!ticket || ticket.alreadyUploaded) throw new Error('The service gave no upload')

  // The cut is set before the upload begins. At 90,000 bytes it falls inside the first chunk of
  // 120,000, so the client has to find out how much arrived and go on from there.
  await service.control('interruptions', { method: 'PUT', path: 'media/', cutAfterBytes: 90_000 })
  const sessionUrl = await uploads.startResumableSession(ticket)
  const wasReconnecting = vi.fn()
  await uploads.uploadResumable(file, sessionUrl, {
    chunkSize: { initialBytes: 120_000, minBytes: 1_000, maxBytes: 120_000 },
    // Progress is reported for ordinary chunks too, so the spy is called just for reports made
    // while reconnecting. Without this check the test would also pass if no cut had taken place.
    onProgress: ({ isReconnecting }) => isReconnecting && wasReconnecting(),
  })
  expect(wasReconnecting).toHaveBeenCalled()

  const { mediaId } = ticket.media
  const stored = await media.completeUpload(mediaId)
  expect(await media.rename(mediaId, 'Notes')).toMatchObject({ mediaId, name: 'Notes' })
  const key = stored.url!.replace(/^http:\/\/[^/]+/, 'gs:/')
  // The same key is asked for twice on purpose. The answer is a record by path, so the duplicate
  // must be accepted and one entry serves both.
  const { [key]: signed } = await media.resolve([key, key])
  const storedBytes = await (await fetch(signed!.url)).arrayBuffer()
  expect(bytes.equals(new Uint8Array(storedBytes))).toBe(true)

  // Removal comes last because the steps above need the media; after it, a further operation on
  // the same id must be refused with the client's own error type.
  await media.remove(mediaId)
  await expect(media.retryTranscoding(mediaId)).rejects.toMatchObject({ name: 'MediaError' })
})

test('an edit goes from draft to head, and a late save is told so', async () => {
  const projects = domain.getProjectsContext()
  // The default satisfies the type checker when the list is empty; the test itself relies on the
  // service having at least one project.
  const [{ projectId, headRevision } = { projectId: '', headRevision: 0 }] = (await projects.list())
    .projects
  const { document } = await projects.get(projectId)
  // The text is the head document serialized again with its content unchanged. Both sides of the
  // later comparison go through `JSON.stringify`, so spacing in the stored file doesn't matter.
  const edited = JSON.stringify(await projects.readDocument(document.url))

  const draft = await projects.openDraft(projectId, headRevision)
  // A missing or malformed time parses to NaN, which is not greater than 0, so this fails for
  // those as well.
  expect(Date.parse(draft.servedAt!)).toBeGreaterThan(0)
  await projects.putDraft(draft.upload, edited)
  const kept = await projects.readDraft(projectId, draft.sessionId)
  expect(JSON.stringify(await projects.readDocument(kept.document.url))).toBe(edited)
  // `baseRevision` names the head that the draft was opened on. `as const` keeps `kind` a literal
  // type instead of widening it to string.
  const promotion = { baseRevision: headRevision, kind: 'SAVE' } as const
  const saved = await projects.promoteDraft(projectId, draft.sessionId, promotion)
  expect(saved.headRevision).toBeGreaterThan(headRevision)

  // Promotion has moved the head, so `headRevision` is now out of date. A revision based on it
  // must be refused, and the error has to say which project it concerns.
  const late = expect.objectContaining({ name: 'ProjectHeadMovedError', projectId })
  await expect(projects.createRevision(projectId, headRevision)).rejects.toEqual(late)
  // Based on the current head, the same call succeeds. The order is fixed: creation gives the
  // upload target and the revision number, the document is uploaded, and then the commit refers to
  // that number.
  const next = await projects.createRevision(projectId, saved.headRevision)
  await projects.uploadRevisionDocument(next.upload, edited)
  await projects.commitRevision(projectId, next.revision, 'CHECKPOINT')
  // Goes back to the revision the test started from, while the one just committed is the latest.
  // That one must still be listed afterwards, so restoring doesn't erase history.
  await projects.restoreRevision(projectId, headRevision, next.revision)
  expect((await projects.revisions(projectId)).map(({ revision }) => revision)).toContain(
    next.revision,
  )

  // A missing revision and a missing draft are told apart by error name, so callers can react to
  // each without reading the message.
  await expect(projects.revision(projectId, 999)).rejects.toMatchObject({
    name: 'ProjectRevisionNotFoundError',
  })
  await expect(projects.readDraft(projectId, 'gone')).rejects.toMatchObject({
    name: 'ProjectDraftNotFoundError',
  })
})

test('collections move between folders and lose their projects', async () => {
  const collections = domain.getCollectionContext()
  // A search of blanks must behave like no search. If the two spaces were matched literally, there
  // might be no collection for the steps below.
  const { elements } = await collections.getCollections({ search: '  ' })
  const [collection] = elements
  const folder = await collections.createLibraryFolder('Clients')
  await collections.setCollectionLibraryFolder(collection!.id, folder.id)
  await collections.renameCollection(collection!.id, 'Launch')

  expect(await collections.getLibraryFolders()).toContainEqual(
    expect.objectContaining({ id: folder.id, name: 'Clients', collectionIds: [collection!.id] }),
  )
  // The folder was created in this test, so the renamed collection is the sole element expected,
  // on a single page.
  const inFolder = await collections.getCollections({ libraryFolderId: folder.id })
  expect(inFolder).toMatchObject({ totalPages: 1, elements: [{ name: 'Launch' }] })

  // `getProjectContext` is a different context from the `getProjectsContext` used above. Its
  // `folderId` takes the id of a collection, not that of the library folder.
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

test('a conversation leads to a run', async () => {
  const assistant = domain.getAssistantContext()
  // The conversation needs an existing video, since its id and file name go into the message.
  const { media } = await domain.getMediaContext().listLibrary({ contentKind: 'VIDEO' })
  const { mediaId, fileName } = media[0]!
  const { conversationId } = await assistant.create()
  const events: TurnEvent[] = []

  const result = await assistant.sendMessage(
    conversationId,
    {
      clientMessageId: crypto.randomUUID(),
      parts: [
        { type: 'media', mediaIds: [mediaId], fileNames: { [mediaId]: fileName } },
        { type: 'text', text: 'Make 1 short clip' },
      ],
      reply: true,
    },
    { locale: 'en', signal: new AbortController().signal, onEvent: (event) => events.push(event) },
  )
  expect(result).toEqual({ kind: 'streamed' })
  // The stream opens with the user's own message and closes with `done`, which carries the
  // assistant's reply. What comes between is left open, so added event types don't break the test.
  expect(events[0]).toMatchObject({ type: 'message', message: { role: 'USER' } })
  expect(events.at(-1)).toMatchObject({ type: 'done', message: { role: 'ASSISTANT' } })

  // `messages` is optional in the conversation record, hence the default. The brief is then looked
  // up by part type, not by position, because the number of messages and parts isn't fixed.
  const { messages = [] } = await assistant.get(conversationId)
  const proposal = messages.find(({ parts }) => parts.some(({ type }) => type === 'brief'))!
  const part = proposal.parts.find((candidate) => candidate.type === 'brief')!
  const runs = domain.getAgentRunsContext()
  expect(await runs.estimate(part.brief)).toMatchObject({ basic: { prepared: expect.anything() } })
  await assistant.saveEditStyle(conversationId, proposal.messageId, 'bold')
  // A run starts from the message that proposed the brief, so both the message id and the brief
  // are passed on.
  const { runId } = await assistant.start(conversationId, proposal.messageId, part.brief)
  expect(await runs.get(runId)).toMatchObject({ runId, brief: { goal: 'CLIPS' } })
  await expect(runs.get('unknown')).rejects.toMatchObject({ name: 'AgentRunError' })
  await expect(assistant.get('unknown')).rejects.toSatisfy(isConversationNotFound)

  // Resources are addressed by media id within the conversation. Changing the note must replace
  // it, so the list still has one element afterwards.
  await assistant.addResource(conversationId, { mediaId, note: 'The logo' })
  await assistant.updateResourceNote(conversationId, mediaId, 'Our logo')
  expect(await assistant.listResources(conversationId)).toMatchObject([{ note: 'Our logo' }])
  await assistant.removeResource(conversationId, mediaId)
  // Expects that no brand has been saved for this user yet, so a test that saves one must not run
  // earlier.
  expect(await assistant.getBrand()).toBeNull()
  const brand = { colors: ['#123456'], logo: null, document: null, references: [], links: [] }
  expect(await assistant.saveBrand(brand)).toEqual(brand)
})

/**
 * Each entry pairs a label for the test title with a call. The calls are wrapped in functions
 * because the table is built before `beforeAll` has assigned `domain`. Entries that need no
 * project or media leave the parameters out.
 */
const readings: [area: string, read: (projectId: string, mediaId: string) => Promise<unknown>][] = [
  ['caption styles', () => domain.getCaptionsContext().getPublicCaptionStyles()],
  ['transcripts', (project) => domain.getCaptionsContext().getProjectTranscripts(project)],
  ['palettes', () => domain.getPaletteContext().getPalettes()],
  ['catalogue facets', () => domain.getCatalogContext().facets('palette')],
  ['credits', () => domain.getCreditsContext().balance()],
  ['credit history', () => domain.getCreditsContext().history({ cursor: null, limit: 5 })],
  ['highlights', (_project, media) => domain.getHighlightsContext().findOfMedia(media)],
  ['detections', (project) => domain.getProjectDetectionsContext().forProject(project)],
  [
    'renders',
    (project) => domain.getProjectRendersContext().request(project, { revision: 1, fps: 30 }),
  ],
  ['connections', () => domain.getSocialsContext().listConnections()],
  ['channel videos', () => domain.getSocialsContext().listVideos('twitch', { type: 'archive' })],
  ['older channel videos', () => domain.getConnectionsContext().getVideos('youtube')],
  ['publications', () => domain.getCalendarContext().getPublications('2026-01-01', '2027-12-31')],
  ['limits', () => domain.getCalendarContext().getPublicationLimits('TIKTOK')],
  ['republishing', () => domain.getCalendarContext().getRepublishablePublications('tiktok')],
  ['Instagram', () => domain.getSocialsContext().isInstagramSwitchedOn()],
  [
    'stock',
    () => domain.getStockContext().search({ type: 'GIF', query: 'sun', page: 1, limit: 5 }),
  ],
  ['post suggestions', (project) => domain.getPostSuggestionsContext().suggest(project, 1)],
  [
    'hooks',
    () => domain.getScriptWriterContext().writeHooks({ topic: 'Tea', locale: 'en', count: 2 }),
  ],
  ['preferences', () => domain.getOnboardingContext().setCompletedOnboardingGeneric()],
  ['hand-offs', () => domain.getDesktopHandoffContext().createDesktopHandoff()],
]

// The results aren't compared with anything; an entry passes when its call resolves. The project
// and the video are looked up anew for each entry, since earlier tests change the service's data.
test.each(readings)('the service answers for %s as the client reads it', async (_area, read) => {
  const [project] = (await domain.getProjectsContext().list()).projects
  const { media } = await domain.getMediaContext().listLibrary({ contentKind: 'VIDEO' })
  await read(project!.projectId, media[0]!.mediaId)
})
