import { probeMedia, resolveFfprobe } from '@kavrix/desktop-media'

import type { MediaShelf } from '../media/media-shelf.ts'
import type { StoredObject } from '../storage/object-store.ts'
import type { Storage } from '../storage/storage.ts'
import type { FindOriginal, LocalFile } from './local-originals.ts'

/** What the storage tells of an object, with the file that its bytes are read from. */
export type RenderSource = { object: StoredObject; file: string }

export type RenderSources = {
  /** The same for as long as the render lasts; nothing where the storage has no such object. */
  of: (path: string) => Promise<RenderSource | undefined>
  /** The media whose originals are read. */
  originals: ReadonlySet<string>
  /** The media that are read as they were uploaded, for want of an original. */
  copies: ReadonlySet<string>
}

type Collaborators = {
  media: Pick<MediaShelf, 'allOf'>
  storage: Pick<Storage, 'ready' | 'fileOf'>
  findOriginal: FindOriginal
}

/** Uploaded videos are light copies: the original is read in place of one wherever it is here. */
export function createRenderSources(
  userId: string,
  { media, storage, findOriginal }: Collaborators,
): RenderSources {
  const found = new Map<string, Promise<RenderSource | undefined>>()
  const originals = new Set<string>()
  const copies = new Set<string>()

  const originalOf = async (path: string): Promise<LocalFile | undefined> => {
    const medium = media
      .allOf(userId)
      .find(({ source, playback }) => source === path || playback === path)
    if (!medium) return undefined
    const original = await findOriginal(medium.contentHash)
    if (!original) copies.add(medium.mediaId)
    if (!original || !(await beginsAtOnce(original))) return undefined
    originals.add(medium.mediaId)
    return original
  }

  const find = async (path: string): Promise<RenderSource | undefined> => {
    const object = await storage.ready(path)
    if (!object) return undefined
    const original = await originalOf(path)
    if (!original) return { object, file: storage.fileOf(object) }
    const { hash, sizeBytes, contentType, path: file } = original
    return { object: { ...object, file: hash, sizeBytes, contentType }, file }
  }

  return {
    originals,
    copies,
    of: (path) => {
      const source = found.get(path) ?? find(path)
      found.set(path, source)
      return source
    },
  }
}

/** A copy always does, and cuts and captions were made for the copy. */
async function beginsAtOnce({ path }: LocalFile): Promise<boolean> {
  const binaries = { ffprobe: resolveFfprobe() }
  // What cannot even be read is no better.
  const probe = await probeMedia({ path, binaries }).catch(() => undefined)
  return probe !== undefined && (probe.startSeconds ?? 0) <= 0
}
