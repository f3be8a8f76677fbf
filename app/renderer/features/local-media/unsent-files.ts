import type { MediaKind } from '@kavrix/editor-document'

import type { ContentKind, Domain } from '../../foundation/api/index.ts'
import { LocalMediaError } from './local-media-error.ts'

const CONTENT_KINDS: Record<MediaKind, ContentKind> = {
  video: 'VIDEO',
  image: 'IMAGE',
  gif: 'GIF',
  audio: 'AUDIO',
  lottie: 'DOCUMENT',
}

/** A file of this computer in a document, with the name that the person knows. */
export type UsedFile = { contentHash: string; kind: MediaKind; name: string }

type Place = { domain: Domain; projectId: string; signal: AbortSignal }

/** What the service has of a project is not read again, and may have gone from this computer. */
export async function unsentOf(
  files: readonly UsedFile[],
  { domain, projectId, signal }: Place,
): Promise<UsedFile[]> {
  const media = domain.getMediaContext()
  const sent = new Set<string | null>()
  try {
    for (const contentKind of new Set(files.map(({ kind }) => CONTENT_KINDS[kind]))) {
      let cursor: string | undefined
      do {
        const page = await media.listLibrary({ projectId, contentKind, cursor })
        signal.throwIfAborted()
        for (const { status, contentHash } of page.media)
          if (status === 'READY') sent.add(contentHash)
        cursor = page.nextCursor ?? undefined
      } while (cursor)
    }
  } catch (cause) {
    signal.throwIfAborted()
    throw new LocalMediaError('upload-failed', 'What the service holds is not known', { cause })
  }
  return files.filter(({ contentHash }) => !sent.has(contentHash))
}
