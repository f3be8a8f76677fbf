import { randomUUID } from 'node:crypto'

import type { SocialNetwork } from '../accounts/accounts.ts'
import type { Jobs } from '../jobs.ts'
import type { MediaShelf } from '../media/media-shelf.ts'
import type { DrawnMedia } from '../samples/drawn-media.ts'
import { json, Refusal } from '../server/answer.ts'
import { type Fields, isFields, numberIn, optionalTextIn, textIn } from '../server/fields.ts'
import { readFields } from '../server/request.ts'
import { type UserRequest, type UserRoute, userRoute } from '../server/user-route.ts'
import type { RecordStore } from '../store/record-store.ts'
import { type Connections, networkIn } from './connections.ts'
import { type ChannelVideo, SOCIAL_CONTENT } from './social-content.ts'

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
}

const LINKS: [SocialNetwork, RegExp][] = [
  ['youtube', /^https:\/\/(?:www\.|m\.)?youtube\.com\/(?:watch\?(?:.*&)?v=|shorts\/)([\w-]+)/],
  ['youtube', /^https:\/\/youtu\.be\/([\w-]+)/],
  ['twitch', /^https:\/\/(?:www\.)?twitch\.tv\/videos\/(\d+)/],
]
const MAX_CONCURRENT = 3
const PERCENT_STEP = 20
const FRAME = { width: 1280, height: 720 }
/** Nothing is downloaded here: a video that no channel lists is stood in for by this one. */
const UNKNOWN_VIDEO = { title: 'Imported video', seconds: 30, colors: ['#111827', '#6366f1'] }

export function createImportRoutes(collaborators: Collaborators, now: () => number): UserRoute[] {
  const { store, media, drawn, connections, jobs } = collaborators
  const imports = store.table<StoredImport>('socialImports')

  const report = (id: string, changes: Partial<StoredImport>): StoredImport => {
    const { mediaId, status, percent, failureCode } = imports.change(id, changes)
    media.change(mediaId, { import: { importId: id, status, percent, code: failureCode } })
    return imports.get(id)!
  }

  const videoOf = ({ network, externalId }: StoredImport) =>
    SOCIAL_CONTENT.videos[network].find(({ id }) => id === externalId) ?? UNKNOWN_VIDEO

  const download = async (id: string): Promise<void> => {
    for (let percent = 0; percent < 100; percent += PERCENT_STEP) {
      report(id, { percent })
      await jobs.pause(1)
    }
    const imported = report(id, { percent: 100, status: 'IMPORTED' })
    const { title, colors, seconds } = videoOf(imported)
    const { range, mediaId } = imported
    const length = range ? (range.endMs - range.startMs) / 1_000 : seconds
    drawn.fill(media.get(mediaId)!, { title, colors, ...FRAME, seconds: length })
  }

  const begin = ({ id }: StoredImport): void => jobs.run('An import', () => download(id))
  for (const entry of imports.all()) if (entry.status === 'DOWNLOADING') begin(entry)

  const start = (
    userId: string,
    source: Pick<StoredImport, 'network' | 'externalId' | 'sourceUrl'>,
    options: Fields,
  ) => {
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
      range: rangeIn(options),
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

  return [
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
      return start(userId, source, await readFields(request))
    }),
    userRoute('POST', 'socials/imports', async (request) => {
      const fields = await readFields(request)
      const sourceUrl = textIn(fields, 'url')
      for (const [network, pattern] of LINKS) {
        const externalId = sourceUrl.match(pattern)?.[1]
        if (externalId) return start(request.userId, { network, externalId, sourceUrl }, fields)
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
}

const startedAnswer = ({ id, mediaId, status }: StoredImport) =>
  json({ importId: id, mediaId, status })

function rangeIn({ range }: Fields): StoredImport['range'] {
  if (!isFields(range)) return null
  const [startMs, endMs] = [numberIn(range, 'startMs'), numberIn(range, 'endMs')]
  if (startMs < 0 || endMs <= startMs) throw new Refusal(400, 'INVALID_RANGE')
  return { startMs, endMs }
}
