import { randomUUID } from 'node:crypto'
import { open } from 'node:fs/promises'

import type { EditorDocument } from '@kavrix/editor-document'

import { STATIC_BUCKET, type StaticLibrary } from '../catalogue/static-library.ts'
import { FONT_ROUTES } from '../fonts/web-fonts.ts'
import { NOMINAL_ADDRESSES } from '../server/addresses.ts'
import { Refusal } from '../server/answer.ts'
import { loadCertificate } from '../server/certificate.ts'
import { createRouteTable, type Route } from '../server/route-table.ts'
import { listenSecurely, type Log, type RequestHandler } from '../server/web-server.ts'
import type { Storage } from '../storage/storage.ts'
import { openHeadlessBrowser } from './headless-browser.ts'
import { openPageBundle } from './page-bundle.ts'
import { createDeskRoutes } from './render-desk.ts'
import { mediaPlaceOf } from './render-media.ts'
import type { RenderEnd, RenderOrder } from './render-order.ts'
import { type RenderWatch, watchRender } from './render-watch.ts'

export type RenderJob = {
  userId: string
  document: EditorDocument
  frameRate: number
  /** Where the MP4 is written. */
  file: string
  onProgress: (progress: number) => void
}

/** Draws a document with the editor's own engine. */
export type Renderer = (job: RenderJob) => Promise<void>

type Collaborators = {
  dataFolder: string
  storage: Storage
  library: StaticLibrary
  signal: AbortSignal
  log: Log
}

/** Why a render can't be made; everything else that goes wrong is a fault of the service. */
export class Unrenderable extends Error {
  readonly code: string

  constructor(code: string, message: string) {
    super(message)
    this.code = code
  }
}

const ORIGIN = NOMINAL_ADDRESSES.storage

export function createRenderer(collaborators: Collaborators): Renderer {
  const { dataFolder, storage, library, signal, log } = collaborators

  /** Runs the page to its end. The page sees the addresses that the application sees. */
  const visit = async (base: string, routes: Route[], watch: RenderWatch): Promise<RenderEnd> => {
    const certificate = await loadCertificate(dataFolder)
    const handler = handlerOf([...routes, ...FONT_ROUTES, ...library.routes])
    const server = await listenSecurely(0, certificate, handler, log)
    try {
      await using browser = await openHeadlessBrowser({
        url: new URL(`${ORIGIN}${base}/page`),
        port: server.port,
        certificateKeyDigest: certificate.keyDigest,
      })
      const crash = browser.ended.then(() => ({ failure: 'The browser ended before the render' }))
      return await Promise.race([watch.ended, crash])
    } finally {
      await server.close()
    }
  }

  return async (job) => {
    const base = `/renders/${randomUUID()}`
    const { order, mediaPaths, foreignIds } = orderOf(job, base)
    // Samples are drawn when they are first read, which is no time of the page's.
    const [bundle] = await Promise.all([openPageBundle(), ...mediaPaths.map(storage.ready)])
    await using video = await open(job.file, 'w')
    using watch = watchRender(signal)
    const onProgress = (progress: number): void => {
      watch.touch()
      job.onProgress(progress)
    }
    const desk = { base, order, mediaPaths, bundle, video, storage, onProgress, onEnd: watch.end }
    const { failure, missingMediaIds } = await visit(base, createDeskRoutes(desk), watch)
    if (failure === undefined) return
    if (!missingMediaIds) throw new Error(failure)
    const isForeign = missingMediaIds.some((id) => foreignIds.includes(id))
    throw new Unrenderable(isForeign ? 'MEDIA_NOT_ALLOWED' : 'MEDIA_MISSING', failure)
  }
}

function orderOf({ document, frameRate, userId }: RenderJob, base: string) {
  const mediaPaths: string[] = []
  const foreignIds: string[] = []
  const urls: [string, string][] = []
  for (const reference of document.media) {
    const { id } = reference
    const place = mediaPlaceOf(reference, userId)
    if (place.kind === 'foreign') foreignIds.push(id)
    if (place.kind === 'inline') urls.push([id, place.url])
    if (place.kind === 'static') urls.push([id, `${ORIGIN}/${encodeURI(place.path)}`])
    if (place.kind === 'own') {
      urls.push([id, `${ORIGIN}${base}/media/${mediaPaths.push(place.path) - 1}`])
    }
  }
  const order: RenderOrder = {
    document,
    frameRate,
    mediaUrls: Object.fromEntries(urls),
    staticAssetsBase: `${ORIGIN}/${STATIC_BUCKET}`,
    fontStylesheetBase: `${ORIGIN}/web-fonts`,
  }
  return { order, mediaPaths, foreignIds }
}

function handlerOf(routes: Route[]): RequestHandler {
  const table = createRouteTable(routes)
  return async (request) => {
    const match = table.find(request.method, request.path)
    if (!match) throw new Refusal(404, 'NotFoundException')
    return match.route.answer({ ...request, params: match.params })
  }
}
