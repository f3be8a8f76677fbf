import { randomBytes, randomUUID } from 'node:crypto'
import { createWriteStream } from 'node:fs'
import { pipeline } from 'node:stream/promises'

import { NO_CONTENT, json, Refusal } from '../server/answer.ts'
import type { ServiceRequest } from '../server/request.ts'
import type { Route } from '../server/route-table.ts'
import { type UserRoute, userRoute } from '../server/user-route.ts'
import type { Storage } from '../storage/storage.ts'
import type { MediaPreparation } from './media-preparation.ts'
import { contentKindOf, contentTypeOf } from './media-record.ts'
import type { MediaShelf } from './media-shelf.ts'
import { phonePage } from './phone-page.ts'
import { MAX_SIZE_BYTES } from './uploads.ts'

const LIFETIME_MS = 10 * 60_000
const PAGE_PATH = '/m/upload'

type Handoff = { handoffId: string; code: string; userId: string; expiresAt: number }

type Collaborators = {
  media: MediaShelf
  storage: Storage
  preparation: MediaPreparation
  now: () => number
}

/** While a hand-off is open, whoever has its link may send media to the person who opened it. */
export function createHandoffs({ media, storage, preparation, now }: Collaborators) {
  const handoffs = new Map<string, Handoff>()

  const handoffIn = ({ query }: ServiceRequest): Handoff | undefined => {
    const handoff = handoffs.get(query.get('handoffId') ?? '')
    return handoff?.code === query.get('code') && handoff.expiresAt > now() ? handoff : undefined
  }

  const receive = async (request: ServiceRequest) => {
    const { query, headers, body } = request
    const handoff = handoffIn(request)
    if (!handoff) throw new Refusal(410, 'MediaHandoffClosedException')
    const fileName = query.get('fileName') ?? ''
    if (fileName === '' || fileName.length > 255) {
      throw new Refusal(400, 'InvalidMediaFileNameException')
    }
    const contentType = contentTypeOf(headers['content-type'] ?? '', fileName)
    if (contentKindOf(contentType) === 'DOCUMENT') {
      throw new Refusal(415, 'UnsupportedMediaContentTypeException')
    }
    const sizeBytes = Number(headers['content-length'])
    if (!(sizeBytes > 0 && sizeBytes <= MAX_SIZE_BYTES)) {
      throw new Refusal(400, 'MediaSizeOutOfRangeException')
    }
    const { userId, handoffId } = handoff
    const projectIds = query.getAll('projectId')
    const sent = media.add({
      userId,
      handoffId,
      projectIds,
      name: fileName,
      fileName,
      contentType,
      sizeBytes,
    })
    try {
      await storage.create(sent.source, contentType, (file) =>
        pipeline(body, createWriteStream(file)),
      )
      const { playback, transcoding } = await preparation.prepare(sent)
      if (!playback && transcoding?.status !== 'QUEUED') {
        throw new Refusal(415, 'UnsupportedMediaContentTypeException')
      }
    } catch (error) {
      await media.remove(sent)
      throw error
    }
    return NO_CONTENT
  }

  const routes: UserRoute[] = [
    userRoute('POST', 'media/handoffs', ({ userId }) => {
      const [handoffId, code] = [randomUUID(), randomBytes(4).toString('hex').toUpperCase()]
      const expiresAt = now() + LIFETIME_MS
      handoffs.set(handoffId, { handoffId, code, userId, expiresAt })
      return json({ handoffId, code, expiresAt: new Date(expiresAt).toISOString() })
    }),
    userRoute('DELETE', 'media/handoffs/:handoffId', ({ userId, params }) => {
      if (handoffs.get(params.handoffId!)?.userId === userId) handoffs.delete(params.handoffId!)
      return NO_CONTENT
    }),
  ]

  const websiteRoutes = [PAGE_PATH, `/:language${PAGE_PATH}`].flatMap((path): Route[] => [
    {
      method: 'GET',
      path,
      answer: (request) => phonePage(request.params.language, handoffIn(request) !== undefined),
    },
    { method: 'POST', path, answer: receive },
  ])

  return { routes, websiteRoutes }
}
