import type { StaticLibrary } from '../catalogue/static-library.ts'
import type { Jobs } from '../jobs.ts'
import type { MediaShelf } from '../media/media-shelf.ts'
import type { DrawnMedia } from '../samples/drawn-media.ts'
import { json, Refusal } from '../server/answer.ts'
import { type Fields, optionalTextIn, textIn } from '../server/fields.ts'
import { readFields } from '../server/request.ts'
import { type UserRequest, type UserRoute, userRoute } from '../server/user-route.ts'
import type { RecordStore } from '../store/record-store.ts'
import { type Connections, networkIn } from './connections.ts'
import { createDownloads, type StoredImport } from './downloads.ts'
import {
  checkImportable,
  type ImportSource,
  linkedSource,
  rangeIn,
  UNKNOWN_VIDEO,
  videoOf,
} from './import-source.ts'
import { type ChannelVideo, SOCIAL_CONTENT, thumbnailUrlOf } from './social-content.ts'

export type Imports = {
  routes: UserRoute[]
  /** Lets the next import that runs end in this failure. */
  failNext: (code: string) => void
}

type Collaborators = {
  store: RecordStore
  media: MediaShelf
  drawn: DrawnMedia
  connections: Connections
  jobs: Jobs
  library: StaticLibrary
}

const MAX_CONCURRENT = 3

export function createImports(collaborators: Collaborators, now: () => number): Imports {
  const { connections, library } = collaborators
  const downloads = createDownloads(collaborators, now)

  const start = ({ userId, addresses }: UserRequest, source: ImportSource, options: Fields) => {
    const video = videoOf(source)
    if (source.network === 'youtube') {
      // Of a video that no channel lists, the length is not known.
      const durationMs = video === UNKNOWN_VIDEO ? undefined : video.seconds * 1_000
      const thumbnailUrl = thumbnailUrlOf(video, library, addresses)
      const details = { title: video.title, thumbnailUrl, durationMs }
      throw new Refusal(422, 'NEEDS_ORIGINAL_FILE', { details })
    }
    const range = rangeIn(options)
    checkImportable(video, range)
    if (downloads.runningOf(userId).length >= MAX_CONCURRENT) {
      throw new Refusal(429, 'TOO_MANY_IMPORTS', { details: { maxConcurrent: MAX_CONCURRENT } })
    }
    const projectId = optionalTextIn(options, 'projectId') ?? null
    const kind = optionalTextIn(options, 'kind') ?? null
    return startedAnswer(downloads.begin({ ...source, userId, projectId, kind, range }))
  }

  const importIn = ({ userId, params }: UserRequest): StoredImport => {
    const entry = downloads.find(params.importId!)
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
      return start(request, linkedSource(textIn(fields, 'url')), fields)
    }),
    userRoute('GET', 'socials/imports/:importId', (request) => {
      const { userId: _owner, ...entry } = importIn(request)
      return json(entry)
    }),
    userRoute('POST', 'socials/imports/:importId/retry', (request) => {
      const entry = importIn(request)
      if (entry.status !== 'FAILED') throw new Refusal(409, 'IMPORT_NOT_FAILED')
      return startedAnswer(downloads.retry(entry))
    }),
  ]
  return { routes, failNext: downloads.failNext }
}

const startedAnswer = ({ id, mediaId, status }: StoredImport) =>
  json({ importId: id, mediaId, status })
