import { createReadStream } from 'node:fs'
import { readFile, stat } from 'node:fs/promises'
import { Readable } from 'node:stream'

import type { SchemeHandler } from '@kavrix/desktop-shell'

import { APP_HOST } from '../../shared/app-origin.ts'
import type { DesktopConfig } from '../desktop-config.ts'
import { staticMimeTypeOf } from '../mime-types.ts'
import { contentSecurityPolicy } from './content-security-policy.ts'
import { resolveStaticTarget } from './static-path.ts'

const notFound = (): Response => new Response(null, { status: 404 })

const sizeOfFile = async (path: string): Promise<number | undefined> => {
  try {
    const entry = await stat(path)
    return entry.isFile() ? entry.size : undefined
  } catch {
    return undefined
  }
}

/** Serves the page's files, and its start document for every route of the page. */
export const createAppProtocolHandler = (options: {
  rendererDirectory: string
  config: DesktopConfig
}): SchemeHandler => {
  let policy: string | undefined

  const documentResponse = async (path: string): Promise<Response> => {
    const document = await readFile(path, 'utf8')
    policy ??= contentSecurityPolicy(options.config, document)
    return new Response(document, {
      headers: {
        'Content-Type': staticMimeTypeOf(path),
        'Content-Security-Policy': policy,
        'Cache-Control': 'no-cache',
      },
    })
  }

  return async ({ url }) => {
    const { host, pathname } = new URL(url)
    if (host !== APP_HOST) return notFound()
    const target = resolveStaticTarget(options.rendererDirectory, pathname)
    const sizeBytes = target && (await sizeOfFile(target.filePath))
    if (!target || sizeBytes === undefined) return notFound()
    if (target.isDocument) return documentResponse(target.filePath)
    return new Response(Readable.toWeb(createReadStream(target.filePath)), {
      headers: {
        'Content-Type': staticMimeTypeOf(target.filePath),
        'Content-Length': String(sizeBytes),
      },
    })
  }
}
