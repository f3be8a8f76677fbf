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

/** What the service has is not read again, and may have gone from this computer. */
export async function unsentOf(
  files: readonly UsedFile[],
  { domain, signal }: { domain: Domain; signal: AbortSignal },
): Promise<UsedFile[]> {
  const media = domain.getMediaContext()
  const isSent = async ({ contentHash, kind, name }: UsedFile): Promise<boolean> => {
    // One that was converted has another ending there.
    const search = name.replace(/\.[^.]*$/, '')
    const namesakes = await media.listLibrary({ contentKind: CONTENT_KINDS[kind], search })
    return namesakes.media.some(
      (stored) => stored.status === 'READY' && stored.contentHash === contentHash,
    )
  }
  try {
    const areSent = await Promise.all(files.map(isSent))
    signal.throwIfAborted()
    return files.filter((_, index) => !areSent[index])
  } catch (cause) {
    signal.throwIfAborted()
    throw new LocalMediaError('upload-failed', 'What the service has is not known', { cause })
  }
}
