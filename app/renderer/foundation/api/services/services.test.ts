/*
 * Runs the domain's service contexts against a scripted service and checks both what they send and
 * what they make of the answers. A test hands its script to domainOver, which starts the service
 * and builds a domain on its config; calls then go through the domain's contexts, and the recorded
 * requests show paths, bodies and how many were needed. Refusals are kept in a table of script,
 * call and expected error, run by a single parametrised test. Each started service is bound with
 * `await using`, so it is disposed of when its test ends, even a failing one. The address tests at
 * the end need no service.
 */
import type { TurnEvent } from '@kavrix/service-records'
import { expect, test, vi } from 'vitest'

import { createDomain, type Domain } from '../domain.ts'
import { refusalOf } from '../index.ts'
import { type Script, startScriptedService } from '../testing/scripted-service.ts'
import { mediaGsUrlOf, toGsUrl } from './storage-paths.ts'

/**
 * `paths` is a function because requests are recorded while the test runs; it reads the list as it
 * stands when called.
 */
async function domainOver(script: Script) {
  const service = await startScriptedService(script)
  const domain = createDomain({ config: service.config, cookieHeader: '' })
  const paths = () => service.requests.map(({ path }) => path)
  return { service, domain, paths }
}

/**
 * Builds a script that ignores the request and gives the same refusal to whatever is asked. The
 * code sits in the first entry of `errors`, which is where the contexts look for it.
 */
const refusing = (status: number, code: string, details?: object) => () => ({
  status,
  body: { errors: [{ code, message: '', details }] },
})

// Pages count from 0 and the service knows cursors alone, so reaching page 2 first means walking
// through pages 0, 1 and 2. With a further cursor in hand after page 2, at least one more page
// exists, hence a total of 4.
test('numbered pages remember the cursors that lead to them', async () => {
  const { service, domain, paths } = await domainOver(({ path }) => {
    // A request without a cursor counts as page 0. Pages 0 to 2 answer with the cursors 1 to 3,
    // and page 3 answers null, which ends the list.
    const page = Number(/cursor=(\d)/.exec(path)?.[1] ?? 0)
    return { body: { items: [], nextCursor: page < 3 ? String(page + 1) : null } }
  })
  await using _ = service

  expect(await domain.getPaletteContext().getPalettes({ page: 2, group: 'warm' })).toMatchObject({
    totalPages: 4,
  })
  // The answer for page 2 already gave cursor 3, so this call costs one request instead of four.
  await domain.getPaletteContext().getPalettes({ page: 3, group: 'warm' })
  // No cursor leads to page 4, so page 3 is asked once more, which is the second `&cursor=3`
  // below. It still ends the list, and the answer is an empty page with 800 elements in total,
  // four pages of 200.
  const beyond = await domain.getPaletteContext().getPalettes({ page: 4, group: 'warm' })
  expect(beyond).toEqual({ currentPage: 4, totalPages: 5, totalElements: 800, elements: [] })
  await domain.getCaptionsContext().getPublicCaptionStyles({ aspectRatio: 'VERTICAL' })

  // Spells out the exact query, including the encoded colon of the facet and the cursor's place
  // before the limit; a changed order of parameters fails the comparison.
  const palettes = (cursor = '') => `catalog/palette?facet=group%3Awarm${cursor}&limit=200`
  expect(paths()).toEqual([
    palettes(),
    palettes('&cursor=1'),
    palettes('&cursor=2'),
    palettes('&cursor=3'),
    palettes('&cursor=3'),
    'catalog/caption-style?format=9%3A16&limit=50',
  ])
})

// 802 keys go in, of which 401 differ, so dropping duplicates before cutting batches gives
// requests of 200, 200 and 1. Cutting first would sign some keys twice and need more requests.
test('storage paths are signed once each, two hundred at a time', async () => {
  const { service, domain } = await domainOver(({ body }) => {
    const { keys } = body as { keys: string[] }
    // Each key is answered under its own name, so 401 entries in the merged result mean that no
    // batch was lost.
    return { body: Object.fromEntries(keys.map((key) => [key, { url: key, expiresAt: '' }])) }
  })
  await using _ = service
  const keys = Array.from({ length: 401 }, (_, index) => `gs://b/${index}`)

  const signed = await domain.getMediaContext().resolve([...keys, ...keys])
  expect(Object.keys(signed)).toHaveLength(401)
  const sizes = service.requests.map(({ body }) => (body as { keys: string[] }).keys.length)
  // Sorted because the batches may arrive in any order. The default sort compares as text, which
  // also puts 1 before 200.
  expect(sizes.sort()).toEqual([1, 200, 200])
  // An empty list is answered without asking the service; the count of requests below stays at
  // three.
  expect(await domain.getMediaContext().resolve([])).toEqual({})
  expect(service.requests).toHaveLength(3)
})

type Call = (domain: Domain) => Promise<unknown>

/**
 * A row holds a title, the service's script, the call, and the properties the error must at least
 * have. The rows cover a refusal known by its code, one known by its status alone (429 or 503
 * without a body), and a 200 whose body breaks the contract. In the stock row `assets` has the
 * wrong type and `nextPage` is absent, so the message names both.
 */
const refusals: [what: string, script: Script, call: Call, error: object][] = [
  [
    'a known code of the media area',
    refusing(404, 'MediaNotFoundException'),
    (domain) => domain.getMediaContext().get('m'),
    {
      name: 'MediaError',
      status: 404,
      message: 'Media API refused the request: MediaNotFoundException',
    },
  ],
  [
    'an unknown code',
    refusing(418, 'Teapot'),
    (domain) => domain.getMediaContext().get('m'),
    { name: 'ApiError', code: 'Teapot' },
  ],
  [
    'an answer against its contract',
    () => ({ body: { assets: 'none' } }),
    (domain) => domain.getStockContext().search({ type: 'GIF', query: 'a', page: 1, limit: 9 }),
    {
      name: 'AnswerMismatchError',
      message: 'GET stock/gifs answered against its contract at assets, nextPage',
    },
  ],
  [
    'a busy stock provider',
    refusing(429, 'StockProviderRateLimitedException'),
    (domain) => domain.getStockContext().search({ type: 'GIF', query: 'a', page: 1, limit: 9 }),
    { name: 'StockError', isRateLimited: true },
  ],
  [
    'a project held by the assistant',
    refusing(409, 'ProjectBusyException'),
    (domain) => domain.getProjectsContext().createRevision('p', 1),
    { name: 'ProjectBusyError', projectId: 'p' },
  ],
  [
    'a missing draft that nobody named',
    refusing(404, 'ProjectDraftNotFoundException'),
    (domain) => domain.getProjectsContext().openDraft('p', 1),
    { name: 'ProjectNotFoundError' },
  ],
  [
    'an import with a reason',
    refusing(409, 'VOD_NOT_READY', { retryAfterSeconds: 120 }),
    (domain) => domain.getSocialsContext().retryImport('i'),
    { name: 'SocialImportError', code: 'VOD_NOT_READY', details: { retryAfterSeconds: 120 } },
  ],
  [
    'an import whose entries carry a code alone',
    () => ({ status: 403, body: { errors: [{ code: 'SocialNetworkDisconnectedException' }] } }),
    (domain) => domain.getSocialsContext().importFromUrl('https://videos.test/1'),
    { name: 'SocialImportError', code: 'SOCIAL_NETWORK_DISCONNECTED', details: {} },
  ],
  [
    'too many imports',
    () => ({ status: 429 }),
    (domain) => domain.getSocialsContext().importVideo('twitch', 'v'),
    { code: 'TOO_MANY_IMPORTS' },
  ],
  [
    'a channel that Google does not know',
    () => ({ status: 404, body: { errors: [{ code: 'SocialNetworkChannelNotFound' }] } }),
    (domain) =>
      domain.getConnectionsContext().connectYoutubeFromDesktop({
        userId: 'u',
        code: 'c',
        codeVerifier: 'v',
        clientId: 'i',
        redirectUri: 'http://127.0.0.1:1',
      }),
    {
      name: 'DesktopYoutubeConnectError',
      code: 'no-channel',
      message: 'The backend did not save the YouTube connection (SocialNetworkChannelNotFound)',
    },
  ],
  [
    'a publication already on its way',
    refusing(409, 'SchedulePublicationNotCancellableException'),
    (domain) => domain.getCalendarContext().deletePublication('p'),
    { name: 'PublicationNotCancellableError', publicationId: 'p' },
  ],
  [
    'a writer who is away',
    () => ({ status: 503 }),
    (domain) => domain.getScriptWriterContext().writeScript({}),
    { name: 'ScriptWriterError', reason: 'unavailable' },
  ],
  [
    'hooks that are no list',
    () => ({ body: {} }),
    (domain) => domain.getScriptWriterContext().writeHooks({ topic: '', locale: 'en', count: 1 }),
    { name: 'ScriptWriterError', reason: 'failed' },
  ],
]

test.each(refusals)('%s becomes an error of its own', async (_what, script, call, error) => {
  const { service, domain } = await domainOver(script)
  await using _ = service
  // toMatchObject compares just the listed properties, so a row can leave out the message or the
  // status where they do not matter to it.
  await expect(call(domain)).rejects.toMatchObject(error)
})

test('nothing found is an answer where nothing may be there', async () => {
  // The same 404 meets all five calls, so for the brand, the detections and the video lists the
  // code belongs to a foreign area. Their empty answers therefore cannot depend on a code of their
  // own.
  const { service, domain } = await domainOver(refusing(404, 'HighlightNotFoundException'))
  await using _ = service
  expect(await domain.getHighlightsContext().findOfMedia('m')).toBeNull()
  expect(await domain.getAssistantContext().getBrand()).toBeNull()
  expect(await domain.getProjectDetectionsContext().forProject('p')).toEqual([])
  expect(await domain.getConnectionsContext().getVideos('twitch')).toEqual({ videos: [] })
  expect(await domain.getSocialsContext().listVideos('twitch')).toEqual({
    videos: [],
    nextPageToken: null,
  })
})

// An event of an unknown type must neither end the turn nor reach the caller: of three events the
// two deltas arrive in order and `applause` is logged.
test('a turn hands its events on as they come and skips what it cannot read', async () => {
  const stream = [
    'event: delta\ndata: {"text":"Hel"}\n\n',
    'event: applause\ndata: {}\n\n',
    'event: delta\ndata: {"text":"lo"}\n\n',
  ]
  // The events come as one body, so the reader has to part them at the blank lines. The content
  // type marks the answer as a stream, and the result's kind is `streamed` accordingly.
  const { service, domain } = await domainOver(() => ({
    headers: { 'content-type': 'text/event-stream' },
    body: stream.join(''),
  }))
  await using _ = service
  // Keeps the expected complaint out of the test output and records it for the check below.
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  const events: TurnEvent[] = []
  const message = { clientMessageId: 'c', parts: [], reply: true }
  const options = { locale: 'en', signal: new AbortController().signal }

  const result = await domain
    .getAssistantContext()
    .sendMessage('a/b', message, { ...options, onEvent: (event) => events.push(event) })

  expect(result).toEqual({ kind: 'streamed' })
  expect(events).toEqual([
    { type: 'delta', text: 'Hel' },
    { type: 'delta', text: 'lo' },
  ])
  expect(logged).toHaveBeenCalledWith('Turn event applause does not match its contract', '{}')
  // Gives later tests the real console.error back.
  logged.mockRestore()
  // The slash in the conversation id must arrive as %2F, or it would split the path into another
  // segment. The locale is passed among the options but travels in the body beside the message.
  expect(service.requests).toMatchObject([
    {
      method: 'POST',
      path: 'assistant/conversations/a%2Fb/messages',
      headers: { accept: 'text/event-stream, application/json' },
      body: { ...message, locale: 'en' },
    },
  ])
})

// Both sends meet the same script, which would answer 422 each time; what differs is the state of
// the shared signal.
test('a refused message tells its reason, a cancelled one its cancellation', async () => {
  const { service, domain } = await domainOver(
    refusing(422, 'InvalidMessageException', { reason: 'text_length', limit: 4_000 }),
  )
  await using _ = service
  const leaving = new AbortController()
  // The rejection is turned into a value so that the test can look at the same error twice, once
  // by its properties and once through refusalOf.
  const send = () =>
    domain
      .getAssistantContext()
      .sendMessage(
        'c',
        { clientMessageId: 'c', parts: [], reply: true },
        { locale: 'en', signal: leaving.signal, onEvent: () => {} },
      )
      .catch((error: unknown) => error)

  const refusal = await send()
  expect(refusal).toMatchObject({ name: 'AssistantError', reason: 'text_length' })
  // refusalOf gives back the reason together with its details, here the limit of 4000. The cast
  // only gets an `unknown` past the parameter's type.
  expect(refusalOf(refusal as never)).toEqual({ reason: 'text_length', limit: 4_000 })
  // Has to come after the first send, because an aborted signal stays aborted. The second send
  // then reports the cancellation and not the refusal.
  leaving.abort()
  expect(await send()).toMatchObject({ name: 'AbortError' })
})

/**
 * Given explicitly so that the expectations do not hang on the build's environment. The port is
 * part of the host.
 */
const NAMES = { host: 'storage.test:8443', catalogBucket: 'catalog' }

test.each([
  ['https://storage.test:8443/b/media/u/m/x%20y.mp4', 'gs://b/media/u/m/x y.mp4'],
  ['https://b.storage.test:8443/x/y%20z', 'gs://b/x/y z'],
  ['gs://b/x', 'gs://b/x'],
  ['https://storage.test:8443/b/x?X-Goog-Signature=s', undefined],
  ['http://storage.test:8443/b/x', undefined],
  ['https://storage.test:8443/catalog/x', undefined],
  ['https://elsewhere.test/b/x', undefined],
  ['https://storage.test/b/x', undefined],
  ['https://storage.test:8443/b/50%', undefined],
  ['https://storage.test:8443/b', undefined],
  ['no address', undefined],
])('%s lies in storage at %s', (address, path) => {
  expect(toGsUrl(address, NAMES)).toBe(path)
})

// `media/u/m/` fails because nothing follows the medium's id, and `drafts/media/u/m/x` because
// `media` or `transcoded` must come directly after the bucket.
test('only what lies under a user and a medium is stored media', () => {
  const mediaPathOf = (key: string) => mediaGsUrlOf(`https://storage.test:8443/b/${key}`, NAMES)
  expect(mediaPathOf('transcoded/u/m/720p.mp4')).toBe('gs://b/transcoded/u/m/720p.mp4')
  expect(mediaPathOf('media/u/m/')).toBeUndefined()
  expect(mediaPathOf('drafts/media/u/m/x')).toBeUndefined()
})
