import { createReadStream, createWriteStream } from 'node:fs'
import { join } from 'node:path'
import { pipeline } from 'node:stream/promises'

import type { Addresses } from '../server/addresses.ts'
import { type Answer, NO_CONTENT, Refusal } from '../server/answer.ts'
import { piecesOf, type ServiceRequest } from '../server/request.ts'
import type { Route } from '../server/route-table.ts'
import type { RecordStore } from '../store/record-store.ts'
import { byteRangeOf } from './byte-range.ts'
import { type ObjectStore, openObjectStore, type StoredObject } from './object-store.ts'
import type { Derived, Drawer, Drawing } from './scene.ts'
import { createUrlSigner, type SignedUrl } from './signed-url.ts'
import { openUploadSessions } from './upload-sessions.ts'

export const MEDIA_BUCKET = 'kavrix-media'
export const DOCUMENT_BUCKET = 'kavrix-documents'

export type UploadTarget = SignedUrl & { method: string; headers: Record<string, string> }

export type Storage = ObjectStore & {
  /** The lasting address of an object; reading it needs a signature. */
  urlOf: (addresses: Addresses, path: string) => string
  signedUrlOf: (addresses: Addresses, path: string) => SignedUrl
  /** Where one whole document is put. */
  documentTarget: (addresses: Addresses, path: string) => UploadTarget
  /** Where a resumable upload is opened. */
  resumableTarget: (addresses: Addresses, path: string, contentType: string) => UploadTarget
  expireUploadSessions: () => Promise<void>
  routes: Route[]
}

type Collaborators = {
  store: RecordStore
  secret: string
  now: () => number
  drawObject: Drawer<Drawing | Derived>
}

export async function openStorage(
  folder: string,
  { store, secret, now, drawObject }: Collaborators,
): Promise<Storage> {
  const objects = await openObjectStore(join(folder, 'objects'), store, drawObject)
  const sessions = await openUploadSessions(join(folder, 'uploads'), store, objects)
  const signer = createUrlSigner(secret, now)

  const targetOf = (
    addresses: Addresses,
    path: string,
    method: string,
    headers: Record<string, string>,
  ): UploadTarget => ({
    ...signer.sign(addresses.storage, encodedPath(path), method),
    method,
    headers,
  })

  const read = async (request: ServiceRequest): Promise<Answer> => {
    signer.check(request)
    const object = await objects.ready(pathIn(request))
    if (!object) throw new Refusal(404, 'NoSuchKey')
    return objectAnswer(object, objects.fileOf(object), request)
  }

  const openSession = async (request: ServiceRequest): Promise<Answer> => {
    signer.check(request)
    const id = await sessions.start(pathIn(request), contentTypeOf(request))
    return { status: 201, headers: { location: `${request.path}?upload_id=${id}` } }
  }

  const write = async (request: ServiceRequest): Promise<Answer> => {
    const uploadId = request.query.get('upload_id')
    if (uploadId) return sessions.receive(uploadId, request)
    signer.check(request)
    await objects.create(pathIn(request), contentTypeOf(request), (file) =>
      pipeline(piecesOf(request), createWriteStream(file)),
    )
    return NO_CONTENT
  }

  const bucketRoutes = (bucket: string): Route[] =>
    [
      { method: 'GET', answer: read },
      { method: 'HEAD', answer: read },
      { method: 'POST', answer: openSession },
      { method: 'PUT', answer: write },
    ].map((row) => ({ ...row, path: `/${bucket}/*key` }))

  return {
    ...objects,
    urlOf: ({ storage }, objectPath) => `${storage}${encodedPath(objectPath)}`,
    signedUrlOf: ({ storage }, objectPath) => signer.sign(storage, encodedPath(objectPath)),
    documentTarget: (addresses, objectPath) =>
      targetOf(addresses, objectPath, 'PUT', { 'content-type': 'application/json' }),
    resumableTarget: (addresses, objectPath, contentType) =>
      targetOf(addresses, objectPath, 'POST', {
        'content-type': contentType,
        'x-goog-resumable': 'start',
      }),
    expireUploadSessions: sessions.expireAll,
    routes: [MEDIA_BUCKET, DOCUMENT_BUCKET].flatMap(bucketRoutes),
  }
}

export function objectAnswer(
  { contentType, sizeBytes, file }: StoredObject,
  path: string,
  { method, headers }: ServiceRequest,
): Answer {
  const shared = {
    'content-type': contentType,
    'accept-ranges': 'bytes',
    'cache-control': contentType === 'application/json' ? 'no-store' : 'private, max-age=3600',
    etag: `"${file}"`,
  }
  const range = byteRangeOf(headers.range, sizeBytes)
  if (range === 'unsatisfiable') {
    return { status: 416, headers: { ...shared, 'content-range': `bytes */${sizeBytes}` } }
  }
  const { first, last } = range ?? { first: 0, last: sizeBytes - 1 }
  const answer = {
    status: range ? 206 : 200,
    headers: {
      ...shared,
      'content-length': String(last - first + 1),
      ...(range && { 'content-range': `bytes ${first}-${last}/${sizeBytes}` }),
    },
  }
  const isEmpty = method === 'HEAD' || sizeBytes === 0
  return isEmpty ? answer : { ...answer, body: createReadStream(path, { start: first, end: last }) }
}

const pathIn = ({ path }: ServiceRequest): string =>
  path.slice(1).split('/').map(decodeURIComponent).join('/')

const contentTypeOf = ({ headers }: ServiceRequest): string =>
  headers['content-type'] ?? 'application/octet-stream'

const encodedPath = (path: string): string =>
  `/${path.split('/').map(encodeURIComponent).join('/')}`
