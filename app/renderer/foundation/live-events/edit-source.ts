/*
 * Turns a media item handed over from elsewhere into the shape an editor adds, looking the record
 * up only when the item lacks its URL or kind.
 */
import type { Domain, MediaRecord } from '../api/index.ts'

/** A media item in the form in which an editor adds it. */
export type EditSource = {
  id: string
  hash: string
  url: string
  category: 'VIDEO' | 'IMAGE' | 'AUDIO'
  fileName: string | null
}

export type HandedOffMedia = {
  mediaId: string
  url?: string | null
  contentKind?: MediaRecord['contentKind'] | null
  name?: string | null
}

const CATEGORIES = { VIDEO: 'VIDEO', IMAGE: 'IMAGE', GIF: 'IMAGE', AUDIO: 'AUDIO' } as const

export async function toEditSource(
  domain: Pick<Domain, 'getMediaContext'>,
  media: HandedOffMedia,
): Promise<EditSource> {
  const { mediaId } = media
  // Both fields must be present to skip the lookup; otherwise all facts, the name included, come
  // from the fetched record.
  const isComplete = Boolean(media.url && media.contentKind)
  const facts = isComplete ? media : await domain.getMediaContext().get(mediaId)
  const { url, contentKind, name } = facts
  // Checked after the lookup too, since a fetched record may still lack either one.
  if (!url || !contentKind) throw new Error(`${mediaId} has no storage URL`)
  if (contentKind === 'DOCUMENT') {
    throw new Error(`${mediaId} is a document, never material of an edit`)
  }
  return {
    id: mediaId,
    hash: mediaId,
    url,
    category: CATEGORIES[contentKind],
    fileName: name ?? null,
  }
}
