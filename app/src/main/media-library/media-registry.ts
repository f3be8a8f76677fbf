/*
 * Keeps the known media files in a map from content hash to entry, loaded from one JSON file and
 * saved back through a store. Registering looks at the files, hashes them, changes the map and
 * then saves. Locating reads the map and compares the entry with the disk before it answers. The
 * hash of an upload copy is first turned into its original's hash by the upload copy index, which
 * also remembers originals that the registry has forgotten.
 */
import { stat } from 'node:fs/promises'
import { basename } from 'node:path'

import type { DesktopMediaFile, DesktopUploadCopyOrigin } from '@kavrix/desktop-bridge'

import { mediaUrlOf } from '../../shared/app-origin.ts'
import { mediaKindOf, mediaMimeTypeOf } from '../mime-types.ts'
import { hashFile } from './file-hash.ts'
import { isUnchangedOnDisk } from './file-on-disk.ts'
import { createJsonStore } from './json-store.ts'
import { readRegistryEntries, writeRegistryEntries } from './registry-file.ts'
import type { MediaRegistryEntry } from './registry-file.ts'
import type { UploadCopyIndex } from './upload-copy-index.ts'

export type MediaRegistry = {
  /** Paths that are no media are left out of the answer. */
  register(paths: readonly string[]): Promise<DesktopMediaFile[]>
  /** The hash of an upload copy leads to the file that the copy was made from. */
  locate(hash: string): Promise<DesktopMediaFile | null>
  /**
   * Null when the copy is unknown or the records cannot be read. A known original that is gone or
   * changed still gets an answer, with `isOnDisk` false.
   */
  originOfUploadCopy(copyHash: string): Promise<DesktopUploadCopyOrigin | null>
  list(): Promise<DesktopMediaFile[]>
  /** Never touches the media file itself. */
  forget(hash: string): Promise<void>
}

export type MediaRegistryOptions = {
  path: string
  uploadCopies: Pick<UploadCopyIndex, 'originalHashOf' | 'originOf' | 'forgetOriginal'>
  now?: () => Date
}

/**
 * Leaves out `registeredAt`, which stays inside the registry, and derives the URL from the hash,
 * so it is never stored.
 */
const mediaFileOf = (entry: MediaRegistryEntry): DesktopMediaFile => {
  const { hash, name, path, sizeBytes, mimeType, kind } = entry
  return { hash, name, path, sizeBytes, mimeType, kind, url: mediaUrlOf(hash) }
}

type FoundMedia = Omit<MediaRegistryEntry, 'hash'>

const findMedia = async (path: string, time: Date): Promise<FoundMedia | undefined> => {
  const mimeType = mediaMimeTypeOf(path)
  const kind = mimeType && mediaKindOf(mimeType)
  // Comes before the type check, so a path that does not exist rejects even when its extension is
  // no media type.
  const found = await stat(path)
  if (!mimeType || !kind || !found.isFile()) return undefined
  const registeredAt = time.toISOString()
  return { path, name: basename(path), sizeBytes: found.size, mimeType, kind, registeredAt }
}

export const createMediaRegistry = ({
  path,
  uploadCopies,
  now = () => new Date(),
}: MediaRegistryOptions): MediaRegistry => {
  const store = createJsonStore(
    async () => new Map((await readRegistryEntries(path)).map((entry) => [entry.hash, entry])),
    (entries) => writeRegistryEntries(path, [...entries.values()]),
  )

  const originOfUploadCopy = async (copyHash: string): Promise<DesktopUploadCopyOrigin | null> => {
    const hash = await uploadCopies.originalHashOf(copyHash)
    if (hash === null) return null
    // The registry goes first because its entry has the latest path. The origin record keeps the
    // path from the time the copy was saved.
    const entry = (await store.state()).get(hash)
    if (entry) return { hash, name: entry.name, isOnDisk: await isUnchangedOnDisk(entry) }
    const origin = await uploadCopies.originOf(copyHash)
    if (!origin) return null
    const { original } = origin
    return { hash, name: basename(original.path), isOnDisk: await isUnchangedOnDisk(original) }
  }

  return {
    async register(paths) {
      const entries = await store.state()
      // All files are looked at and hashed before the map changes, so one failure leaves it as it
      // was.
      const found = await Promise.all(paths.map((mediaPath) => findMedia(mediaPath, now())))
      const described = await Promise.all(
        found
          .filter((media) => media !== undefined)
          .map(async (media) => ({ hash: await hashFile(media.path), ...media })),
      )
      // For equal content the last path wins. The map changes before the save, so entries stay in
      // memory if writing fails and go out with a later save.
      for (const entry of described) entries.set(entry.hash, entry)
      await store.save()
      return described.map(mediaFileOf)
    },

    async locate(hash) {
      const entries = await store.state()
      let entry = entries.get(hash)
      if (!entry) {
        // Asked only when no entry has this hash itself, so a registered file takes precedence
        // over a copy with the same content.
        const originalHash = await uploadCopies.originalHashOf(hash)
        entry = originalHash === null ? undefined : entries.get(originalHash)
      }
      return entry && (await isUnchangedOnDisk(entry)) ? mediaFileOf(entry) : null
    },

    originOfUploadCopy: (copyHash) => originOfUploadCopy(copyHash).catch(() => null),

    async list() {
      return [...(await store.state()).values()].map(mediaFileOf)
    },

    async forget(hash) {
      const entries = await store.state()
      if (entries.delete(hash)) await store.save()
      // Runs even when no entry was found, so a copy left from an original that is no longer
      // registered is removed too.
      await uploadCopies.forgetOriginal(hash)
    },
  }
}
