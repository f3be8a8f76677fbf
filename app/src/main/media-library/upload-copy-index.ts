/*
 * Remembers which upload copy was made from which file, in two maps saved together as one JSON
 * file. `copies` holds the current copy of each original, and `origins` leads from a copy's hash
 * back to its original. Saving or forgetting deletes the replaced copy's file and entry but keeps
 * its origin record, so hashes handed out earlier can still be traced. Answers that return a copy
 * check its file on disk first; those about origins do not.
 */
import { rm } from 'node:fs/promises'

import { z } from 'zod'

import { isUnchangedOnDisk } from './file-on-disk.ts'
import { readJsonFile, writeJsonFileAtomically } from './json-file.ts'
import { createJsonStore } from './json-store.ts'

const sizeSchema = z.int().min(0)
const sideSchema = z.int().min(1)

const entrySchema = z.object({
  hash: z.string(),
  path: z.string(),
  sizeBytes: sizeSchema,
  width: sideSchema,
  height: sideSchema,
  madeForShortSide: sideSchema.nullable().default(null),
  original: z.object({
    hash: z.string(),
    width: sideSchema,
    height: sideSchema,
    fps: z.number().positive(),
    sizeBytes: sizeSchema,
  }),
})

const originSchema = z.object({
  copyHash: z.string(),
  original: z.object({ hash: z.string(), path: z.string(), sizeBytes: sizeSchema }),
})

/**
 * The defaults here and for `madeForShortSide` let files without these fields load; a required
 * field would make the whole read fail.
 */
const indexFileSchema = z.object({
  copies: z.array(entrySchema),
  origins: z.array(originSchema).default([]),
})

export type UploadCopyEntry = z.output<typeof entrySchema>
export type UploadCopyOrigin = z.output<typeof originSchema>

export type UploadCopyIndex = {
  /** The intact copy that was made from the file with this hash. */
  copyOf(originalHash: string): Promise<UploadCopyEntry | null>
  /** The intact copy that has this hash itself. */
  locate(copyHash: string): Promise<UploadCopyEntry | null>
  /**
   * Does not look at the disk, so it also answers for copies that were replaced, forgotten or
   * deleted.
   */
  originalHashOf(copyHash: string): Promise<string | null>
  originOf(copyHash: string): Promise<UploadCopyOrigin | null>
  /** Replaces the earlier copy of the same file. */
  save(entry: UploadCopyEntry, originalPath: string): Promise<void>
  /**
   * Deletes the copy and its file, not the original, and keeps the origin record.
   */
  forgetOriginal(originalHash: string): Promise<void>
}

type IndexState = {
  /** By the hash of the file they were made from: two files can give copies of equal content. */
  copies: Map<string, UploadCopyEntry>
  /**
   * By the hash of the copy. When copies of two originals are equal, the one saved last holds the
   * record.
   */
  origins: Map<string, UploadCopyOrigin>
}

const readIndex = async (path: string): Promise<IndexState> => {
  const file = await readJsonFile(path, indexFileSchema)
  const copies = new Map<string, UploadCopyEntry>()
  for (const copy of file?.copies ?? []) {
    // If the file lists several copies for one original, the first one counts.
    if (!copies.has(copy.original.hash)) copies.set(copy.original.hash, copy)
  }
  const origins = new Map((file?.origins ?? []).map((origin) => [origin.copyHash, origin]))
  return { copies, origins }
}

const originRecordOf = (
  copyHash: string,
  { original }: UploadCopyEntry,
  originalPath: string,
): UploadCopyOrigin => ({
  copyHash,
  original: { hash: original.hash, path: originalPath, sizeBytes: original.sizeBytes },
})

export const createUploadCopyIndex = (path: string): UploadCopyIndex => {
  const store = createJsonStore(
    () => readIndex(path),
    ({ copies, origins }) =>
      writeJsonFileAtomically(path, {
        copies: [...copies.values()],
        origins: [...origins.values()],
      }),
  )

  // Has to search all copies, since the map is keyed by the original's hash, and can find several
  // of equal content.
  const copiesWithHash = async (copyHash: string): Promise<UploadCopyEntry[]> => {
    const { copies } = await store.state()
    return [...copies.values()].filter((copy) => copy.hash === copyHash)
  }

  return {
    async copyOf(originalHash) {
      const copy = (await store.state()).copies.get(originalHash)
      return copy && (await isUnchangedOnDisk(copy)) ? copy : null
    },

    async locate(copyHash) {
      for (const copy of await copiesWithHash(copyHash)) {
        if (await isUnchangedOnDisk(copy)) return copy
      }
      return null
    },

    async originalHashOf(copyHash) {
      // A current copy goes before the origin record. Of several equal copies the first in the map
      // decides, whether or not its file is intact.
      const [copy] = await copiesWithHash(copyHash)
      const { origins } = await store.state()
      return copy?.original.hash ?? origins.get(copyHash)?.original.hash ?? null
    },

    async originOf(copyHash) {
      return (await store.state()).origins.get(copyHash) ?? null
    },

    async save(entry, originalPath) {
      const { copies, origins } = await store.state()
      const earlier = copies.get(entry.original.hash)
      if (earlier) {
        // Taken out before the wait for `rm`, so nobody is given the entry while its file is being
        // deleted.
        copies.delete(entry.original.hash)
        // A copy loaded from a file without origins has no record yet. This is the last chance to
        // write one; both copies share the original, so the new entry's original data fits the
        // earlier copy as well.
        if (!origins.has(earlier.hash)) {
          origins.set(earlier.hash, originRecordOf(earlier.hash, entry, originalPath))
        }
        // With an equal path the new copy has already taken the old one's place, and removing it
        // would delete the new file.
        if (earlier.path !== entry.path) await rm(earlier.path, { force: true })
      }
      copies.set(entry.original.hash, entry)
      origins.set(entry.hash, originRecordOf(entry.hash, entry, originalPath))
      await store.save()
    },

    async forgetOriginal(originalHash) {
      const { copies } = await store.state()
      const copy = copies.get(originalHash)
      if (!copy) return
      // Only the copy goes. Its record in `origins` stays, so `originalHashOf` still answers for
      // its hash.
      copies.delete(originalHash)
      await rm(copy.path, { force: true })
      await store.save()
    },
  }
}
