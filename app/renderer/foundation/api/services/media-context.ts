import type {
  ContentKind,
  MediaHandoff,
  MediaLibraryPage,
  MediaRecord,
  MediaTranscoding,
  SignedMediaUrl,
  SignedMediaUrls,
  UploadRegistration,
  UploadsAnswer,
  UploadTicket,
} from '@kavrix/service-records'

import { dataOf } from '../answer.ts'
import type { ApiError } from '../api-error.ts'
import type { ApiTransport } from '../api-transport.ts'
import { path } from './path.ts'
import { AreaRefusal, refusalMapper, withFailures } from './refusals.ts'

const LIBRARY_PAGE_LIMIT = 100
const KEYS_PER_SIGNING = 200

const MEDIA_ERROR_CODES = [
  'MediaNotFoundException',
  'EmptyMediaUploadBatchException',
  'UnsupportedMediaContentTypeException',
  'MediaSizeOutOfRangeException',
  'InvalidMediaFileNameException',
  'InvalidMediaContentHashException',
  'UnsupportedMediaProfileException',
  'InvalidMediaSidecarsException',
  'MediaNotUploadedException',
  'MediaSidecarMissingException',
  'MediaUploadMismatchException',
  'TooManyKeysException',
  'MediaTranscodingNotFoundException',
  'TranscodingNotFailedException',
]

export class MediaError extends AreaRefusal {
  override readonly name = 'MediaError'
  readonly field?: string

  constructor(error: ApiError) {
    super('Media', error)
    this.field = error.field
  }
}

export type MediaLibraryQuery = {
  projectId?: string
  contentKind: ContentKind
  search?: string
  cursor?: string
  limit?: number
}

export type MediaContext = ReturnType<typeof createMediaContext>

export function createMediaContext({ http }: Pick<ApiTransport, 'http'>) {
  const sign = (keys: string[]) =>
    http.post<SignedMediaUrls>('media/resolve', { keys }).then(dataOf)

  const operations = {
    /** One ticket per file, in the order of the files. */
    async createUploads(request: {
      projectId?: string
      files: UploadRegistration[]
    }): Promise<UploadTicket[]> {
      const { data } = await http.post<UploadsAnswer>('media/uploads', request)
      return data.files.map(({ media, alreadyUploaded, upload, sidecars }) =>
        alreadyUploaded || !upload
          ? { alreadyUploaded: true, media }
          : { alreadyUploaded: false, media, upload, sidecars },
      )
    },

    completeUpload: (mediaId: string, projectId?: string) =>
      http
        .post<MediaRecord>(
          path`media/${mediaId}/upload-completed`,
          projectId ? { projectId } : undefined,
        )
        .then(dataOf),

    get: (mediaId: string) => http.get<MediaRecord>(path`media/${mediaId}`).then(dataOf),

    async listLibrary({
      projectId,
      contentKind,
      search,
      cursor,
      limit = LIBRARY_PAGE_LIMIT,
    }: MediaLibraryQuery): Promise<MediaLibraryPage> {
      const query = {
        projectId,
        contentKind,
        limit: Math.min(limit, LIBRARY_PAGE_LIMIT),
        search: search || undefined,
        cursor: cursor || undefined,
      }
      const { data } = await http.get<Partial<MediaLibraryPage>>('media', { query })
      return { media: data.media ?? [], nextCursor: data.nextCursor ?? null }
    },

    rename: (mediaId: string, name: string) =>
      http.patch<MediaRecord>(path`media/${mediaId}`, { name }).then(dataOf),

    async remove(mediaId: string): Promise<void> {
      await http.delete(path`media/${mediaId}`)
    },

    /** Takes the media out of one project only. */
    async detach(mediaId: string, projectId: string): Promise<void> {
      await http.delete(path`media/${mediaId}`, { query: { projectId } })
    },

    createHandoff: () => http.post<MediaHandoff>('media/handoffs').then(dataOf),

    async closeHandoff(handoffId: string): Promise<void> {
      await http.delete(path`media/handoffs/${handoffId}`)
    },

    /** Signed addresses by storage path; what the service does not sign is missing. */
    async resolve(keys: readonly string[]): Promise<SignedMediaUrls> {
      const distinct = [...new Set(keys)]
      const batches = Array.from(
        { length: Math.ceil(distinct.length / KEYS_PER_SIGNING) },
        (_, index) => distinct.slice(index * KEYS_PER_SIGNING, (index + 1) * KEYS_PER_SIGNING),
      )
      const answers = await Promise.all(batches.map(sign))
      return Object.fromEntries(answers.flatMap(Object.entries<SignedMediaUrl>))
    },

    retryTranscoding: (mediaId: string) =>
      http.post<MediaTranscoding>(path`media/${mediaId}/transcoding/retry`).then(dataOf),
  }
  return withFailures(
    operations,
    refusalMapper(MEDIA_ERROR_CODES, (error) => new MediaError(error)),
  )
}

/** Lets another device send media here: it needs only the code. */
export function createDesktopHandoffContext(api: Pick<ApiTransport, 'http'>) {
  return {
    createDesktopHandoff: async (): Promise<string> =>
      (await createMediaContext(api).createHandoff()).code,
  }
}
