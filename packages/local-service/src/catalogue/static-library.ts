/*
 * Answers GET requests for static assets and builds their lasting URLs. A path is looked up in
 * three places in turn: the composed JSON, the drawings in storage, then the files on disk. The
 * folder's names and the list of drawings are read just once, so a file added to the folder later
 * gets a 404 until the library is created again.
 */
import { createReadStream, readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'

import type { Addresses } from '../server/addresses.ts'
import { type Answer, json, Refusal } from '../server/answer.ts'
import type { ServiceRequest } from '../server/request.ts'
import type { Route } from '../server/route-table.ts'
import type { Drawing } from '../storage/scene.ts'
import { objectAnswer, type Storage } from '../storage/storage.ts'
import { COMPOSED_FILES } from './animations/index.ts'

/** Files that everybody may read at lasting addresses: the page's static assets. */
export type StaticLibrary = {
  urlOf: (addresses: Addresses, path: string) => string
  hasFile: (path: string) => boolean
  /** Adds a file that is drawn when it is first read. */
  describe: (path: string, contentType: string, drawing: Drawing) => void
  routes: Route[]
}

/**
 * Storage keys, URLs and the route all start with this name, so a change here moves them together
 * but breaks addresses that were already given out.
 */
export const STATIC_BUCKET = 'kavrix-static'

const FOLDER = fileURLToPath(new URL('../../content/static/', import.meta.url))
const DRAWINGS = JSON.parse(
  readFileSync(new URL('../../content/static-drawings.json', import.meta.url), 'utf8'),
) as Record<string, Drawing & { type: string }>
const CONTENT_TYPES: Record<string, string> = {
  json: 'application/json',
  png: 'image/png',
  webp: 'image/webp',
  webm: 'video/webm',
  ttf: 'font/ttf',
  woff2: 'font/woff2',
}

export function createStaticLibrary(storage: Storage): StaticLibrary {
  // Only names that were found here are ever opened.
  const files = new Set(readdirSync(FOLDER, { recursive: true, encoding: 'utf8' }))

  const read = async (request: ServiceRequest): Promise<Answer> => {
    const path = request.params.path!
    const compose = COMPOSED_FILES.get(path)
    if (compose) return json(compose())
    const drawn = await storage.ready(`${STATIC_BUCKET}/${path}`)
    if (drawn) return objectAnswer(drawn, storage.fileOf(drawn), request)
    // For "fonts/a.woff2" this looks up "woff2"; an upper-case extension finds nothing.
    const contentType = CONTENT_TYPES[path.split('.').at(-1)!]
    // The recursive listing holds folder names too; without a known extension they end here as
    // well.
    if (!files.has(path) || !contentType) throw new Refusal(404, 'NoSuchKey')
    return {
      status: 200,
      headers: { 'content-type': contentType },
      body: createReadStream(join(FOLDER, path)),
    }
  }

  // The first description of a path stays: while storage has an entry, describing it again changes
  // nothing.
  const describe: StaticLibrary['describe'] = (path, contentType, drawing) => {
    const full = `${STATIC_BUCKET}/${path}`
    if (!storage.get(full)) storage.describe(full, contentType, drawing)
  }
  for (const [path, { type, ...drawing }] of Object.entries(DRAWINGS)) {
    describe(path, type, drawing as Drawing)
  }

  return {
    describe,
    hasFile: (path) => files.has(path),
    urlOf: ({ storage: base }, path) => `${base}/${STATIC_BUCKET}/${path}`,
    routes: [{ method: 'GET', path: `/${STATIC_BUCKET}/*path`, answer: read }],
  }
}
