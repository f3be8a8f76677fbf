import { randomUUID } from 'node:crypto'

import type { SocialNetwork } from '../accounts/accounts.ts'
import type { StaticLibrary } from '../catalogue/static-library.ts'
import type { Jobs } from '../jobs.ts'
import type { MediaShelf } from '../media/media-shelf.ts'
import type { DrawnMedia } from '../samples/drawn-media.ts'
import { presenterScriptOf } from '../samples/presenters.ts'
import { json, Refusal } from '../server/answer.ts'
import { type Fields, isFields, numberIn, optionalTextIn, textIn } from '../server/fields.ts'
import { readFields } from '../server/request.ts'
import { type UserRequest, type UserRoute, userRoute } from '../server/user-route.ts'
import type { RecordStore } from '../store/record-store.ts'
import { type Connections, networkIn } from './connections.ts'
import { type ChannelVideo, SOCIAL_CONTENT, thumbnailUrlOf } from './social-content.ts'

type StoredImport = {
  id: string
  userId: string
  network: SocialNetwork
  externalId: string
  sourceUrl: string
  status: 'DOWNLOADING' | 'IMPORTED' | 'FAILED'
  percent: number
  mediaId: string
  kind: string | null
  range: { startMs: number; endMs: number } | null
  projectId: string | null
  attempt: number
  failureCode: string | null
  failureReason: string | null
  createdAt: string
}

type Collaborators = {
  store: RecordStore
  media: MediaShelf
  drawn: DrawnMedia
  connections: Connections
  jobs: Jobs
  library: StaticLibrary
}

const LINKS: [SocialNetwork, RegExp][] = [
  [
    'youtube',
    /^https?:\/\/(?:\w+\.)?youtube(?:-nocookie)?\.com\/(?:watch\?(?:.*&)?v=|shorts\/|live\/|embed\/)([\w-]+)/i,
  ],
  ['youtube', /^https?:\/\/youtu\.be\/([\w-]+)/i],
  ['twitch', /^https?:\/\/(?:www\.|m\.)?twitch\.tv\/videos\/(\d+)/i],
  ['twitch', /^https?:\/\/(?:clips\.twitch\.tv|(?:www\.|m\.)?twitch\.tv\/\w+\/clip)\/([\w-]+)/i],
]
const MAX_CONCURRENT = 3
const PERCENT_STEP = 20
const FRAME = { width: 1280, height: 720 }
/** Nothing is downloaded here: a video that no channel lists is stood in for by this one. */
const UNKNOWN_VIDEO: ChannelVideo = {
  id: 'unknown',
  title: 'Imported video',
  kind: 'video',
  seconds: 30,
  daysAgo: 0,
}
/** Drawing hours of video would take as long; a minute stands in for them. */
const LONGEST_DRAWN_SECONDS = 60
const NOT_READY_RETRY_SECONDS = 600

type Source = Pick<StoredImport, 'network' | 'externalId' | 'sourceUrl'>

export type Imports = {
  routes: UserRoute[]
  /** Lets the next import that runs end in this failure. */
  failNext: (code: string) => void
}

const videoOf = ({ network, externalId }: Source): ChannelVideo =>
  SOCIAL_CONTENT.videos[network].find(({ id }) => id === externalId) ?? UNKNOWN_VIDEO

export function createImports(collaborators: Collaborators, now: () => number): Imports {
  const { store, media, drawn, connections, jobs, library } = collaborators
  const plannedFailures: string[] = []
  const imports = store.table<StoredImport>('socialImports')

  const report = (id: string, changes: Partial<StoredImport>): StoredImport => {
    const { mediaId, status, percent, failureCode } = imports.change(id, changes)
    media.change(mediaId, { import: { importId: id, status, percent, code: failureCode } })
    return imports.get(id)!
  }

  const download = async (id: string): Promise<void> => {
    for (let percent = 0; percent < 100; percent += PERCENT_STEP) {
      report(id, { percent })
      await jobs.pause(1)
    }
    const failureCode = plannedFailures.shift()
    if (failureCode) return void report(id, { status: 'FAILED', failureCode })
    const imported = report(id, { percent: 100, status: 'IMPORTED' })
    const { title, seconds } = videoOf(imported)
    const { range, mediaId } = imported
    const length = range ? (range.endMs - range.startMs) / 1_000 : seconds
    const script = presenterScriptOf(title, Math.min(length, LONGEST_DRAWN_SECONDS))
    drawn.fill(media.get(mediaId)!, { title, script, ...FRAME })
  }

  const begin = ({ id }: StoredImport): void => jobs.run('An import', () => download(id))
  for (const entry of imports.all()) if (entry.status === 'DOWNLOADING') begin(entry)

  const start = ({ userId, addresses }: UserRequest, source: Source, options: Fields) => {
    const video = videoOf(source)
    if (source.network === 'youtube') {
      // Of a video that no channel lists, the length is not known.
      const durationMs = video === UNKNOWN_VIDEO ? undefined : video.seconds * 1_000
      const details = {
        title: video.title,
        thumbnailUrl: thumbnailUrlOf(video, library, addresses),
        durationMs,
      }
      throw new Refusal(422, 'NEEDS_ORIGINAL_FILE', { details })
    }
    const range = rangeIn(options)
    checkImportable(video, range)
    const running = imports
      .all()
      .filter((entry) => entry.userId === userId && entry.status === 'DOWNLOADING')
    if (running.length >= MAX_CONCURRENT) {
      throw new Refusal(429, 'TOO_MANY_IMPORTS', { details: { maxConcurrent: MAX_CONCURRENT } })
    }
    const projectId = optionalTextIn(options, 'projectId') ?? null
    const { mediaId } = media.add({
      userId,
      fileName: `${source.externalId}.mp4`,
      contentType: 'video/mp4',
      sizeBytes: 0,
      kind: 'SOCIAL_VIDEO',
      projectIds: projectId ? [projectId] : [],
    })
    const id = randomUUID()
    const entry = imports.put(id, {
      ...source,
      id,
      userId,
      mediaId,
      projectId,
      kind: optionalTextIn(options, 'kind') ?? null,
      range,
      status: 'DOWNLOADING',
      percent: 0,
      attempt: 1,
      failureCode: null,
      failureReason: null,
      createdAt: new Date(now()).toISOString(),
    })
    begin(entry)
    return startedAnswer(entry)
  }

  const importIn = ({ userId, params }: UserRequest): StoredImport => {
    const entry = imports.get(params.importId!)
    if (entry?.userId === userId) return entry
    throw new Refusal(404, 'SocialImportNotFoundException')
  }

  const routes = [
    userRoute('POST', 'socials/connections/:network/videos/:videoId/imports', async (request) => {
      const { userId, params } = request
      const network = networkIn(request)
      if (!connections.linkOf(userId, network)?.isActive) {
        throw new Refusal(409, 'SocialNetworkDisconnectedException')
      }
      const isListed = ({ id }: ChannelVideo): boolean => id === params.videoId
      if (!SOCIAL_CONTENT.videos[network].some(isListed)) throw new Refusal(404, 'VOD_NOT_FOUND')
      const sourceUrl = `https://${network}.test/${params.videoId}`
      const source = { network, externalId: params.videoId!, sourceUrl }
      return start(request, source, await readFields(request))
    }),
    userRoute('POST', 'socials/imports', async (request) => {
      const fields = await readFields(request)
      const sourceUrl = textIn(fields, 'url')
      for (const [network, pattern] of LINKS) {
        const externalId = sourceUrl.match(pattern)?.[1]
        if (externalId) return start(request, { network, externalId, sourceUrl }, fields)
      }
      throw new Refusal(422, 'UNSUPPORTED_URL')
    }),
    userRoute('GET', 'socials/imports/:importId', (request) => {
      const { userId: _owner, ...entry } = importIn(request)
      return json(entry)
    }),
    userRoute('POST', 'socials/imports/:importId/retry', (request) => {
      const entry = importIn(request)
      if (entry.status !== 'FAILED') throw new Refusal(409, 'IMPORT_NOT_FAILED')
      const again = { status: 'DOWNLOADING', failureCode: null, failureReason: null } as const
      const retried = report(entry.id, { ...again, percent: 0, attempt: entry.attempt + 1 })
      begin(retried)
      return startedAnswer(retried)
    }),
  ]
  return { routes, failNext: (code) => plannedFailures.push(code) }
}

function checkImportable(video: ChannelVideo, range: StoredImport['range']): void {
  if (video.notImportableReason) {
    throw new Refusal(409, video.notImportableReason, {
      details: { retryAfterSeconds: NOT_READY_RETRY_SECONDS },
    })
  }
  const durationMs = video.seconds * 1_000
  const maxDurationMs = (video.maxSeconds ?? Infinity) * 1_000
  if ((range ? range.endMs - range.startMs : durationMs) > maxDurationMs) {
    throw new Refusal(422, 'TOO_LONG', { details: { durationMs, maxDurationMs } })
  }
}

const startedAnswer = ({ id, mediaId, status }: StoredImport) =>
  json({ importId: id, mediaId, status })

function rangeIn({ range }: Fields): StoredImport['range'] {
  if (!isFields(range)) return null
  const [startMs, endMs] = [numberIn(range, 'startMs'), numberIn(range, 'endMs')]
  if (startMs < 0 || endMs <= startMs) throw new Refusal(400, 'INVALID_RANGE')
  return { startMs, endMs }
}
