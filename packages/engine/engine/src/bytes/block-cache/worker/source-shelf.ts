/*
 * Shares one opening of a source among those who ask for it, until `close` takes it off the shelf.
 * `slots` holds the promises by namespace and source id, and an opening that yields no source is
 * removed again, so that the next request tries anew. What was stored at the first opening is kept
 * apart, by file id, and outlives the closing.
 */
import { cacheFileId } from '../messages.ts'
import type { CachedSource } from '../messages.ts'
import { writeTime } from './checked-file.ts'
import { closeSource, openSource } from './open-source.ts'
import type { Opening, OpenSource } from './open-source.ts'
import type { UncommittedWrites } from './uncommitted-writes.ts'

const isOpen = (opening: Opening): opening is OpenSource =>
  opening !== undefined && opening !== 'held'

type Slot = { namespace: string; sourceId: string; fileId: string; opening: Promise<Opening> }

/** The sources that this worker holds open. */
export type SourceShelf = {
  open(request: CachedSource, isWriting: boolean): Promise<Opening>
  /** What the index listed when this worker first opened the source. */
  storedAtOpening(namespace: string, fileId: string): number | undefined
  forgetStored(namespace: string, fileId: string): void
  /** Closes sources; those that are not deleted are committed first. */
  close(namespace: string, deletes: readonly string[], releases: readonly string[]): Promise<void>
  noteUse(namespace: string, sourceId: string, time: number): Promise<void>
}

export const createSourceShelf = (writes: UncommittedWrites): SourceShelf => {
  const slots = new Map<string, Slot>()
  const storedAtOpening = new Map<string, number>()

  const keyOf = (namespace: string, id: string): string => `${namespace}\0${id}`

  const start = (request: CachedSource, isWriting: boolean): Slot => {
    const { namespace, sourceId, size, blockSize } = request
    const fileId = cacheFileId(sourceId)
    const key = keyOf(namespace, sourceId)
    const forget = (): void => {
      // By now `close` may have removed this slot and a newer opening may have its key, which must
      // stay.
      if (slots.get(key) === slot) slots.delete(key)
    }
    const opening = openSource({ namespace, fileId, size, blockSize, isWriting }).then(
      (result) => {
        if (!isOpen(result)) forget()
        else if (!storedAtOpening.has(keyOf(namespace, fileId))) {
          storedAtOpening.set(keyOf(namespace, fileId), result.storedBytes)
        }
        return result
      },
      (error: unknown) => {
        forget()
        throw error
      },
    )
    const slot = { namespace, sourceId, fileId, opening }
    slots.set(key, slot)
    return slot
  }

  const open = async (request: CachedSource, isWriting: boolean): Promise<Opening> => {
    const known = slots.get(keyOf(request.namespace, request.sourceId))
    // A fruitless opening forgets its slot before this resumes, so the repeated call cannot meet
    // the same promise again.
    const result = await (known ?? start(request, isWriting)).opening
    // The opening of a read finds no files; a write that shared it still has to make them.
    return result === undefined && known && isWriting ? open(request, isWriting) : result
  }

  const close = async (
    namespace: string,
    deletes: readonly string[],
    releases: readonly string[],
  ): Promise<void> => {
    const failures: unknown[] = []
    const leaving = [...slots].filter(
      ([, slot]) => slot.namespace === namespace && [...deletes, ...releases].includes(slot.fileId),
    )
    // Taken off before the first wait, so that a request made meanwhile starts its own opening and
    // does not get a source that is about to close.
    for (const [key] of leaving) slots.delete(key)
    for (const [, { fileId, opening }] of leaving) {
      const source = await opening.catch(() => undefined)
      if (!isOpen(source)) continue
      try {
        if (!deletes.includes(fileId) && source.pending.size > 0) writes.commit()
      } catch (error) {
        // The failure is kept for the end, so that this source and the remaining ones are still
        // closed and their locks released.
        failures.push(error)
      }
      // `drop` counts the bytes by `source.pending`, which `closeSource` clears, so it has to come
      // first.
      writes.drop(source)
      closeSource(source)
    }
    if (failures.length > 0) throw failures[0]
  }

  const noteUse = async (namespace: string, sourceId: string, time: number): Promise<void> => {
    const source = await slots.get(keyOf(namespace, sourceId))?.opening.catch(() => undefined)
    if (!isOpen(source) || !source.used) return
    try {
      writeTime(source.used, time)
    } catch {
      // On a full disk the deletions that come with the uses matter more than a time.
    }
  }

  return {
    open,
    storedAtOpening: (namespace, fileId) => storedAtOpening.get(keyOf(namespace, fileId)),
    forgetStored(namespace, fileId) {
      const key = keyOf(namespace, fileId)
      // Set to 0 and not deleted, since a missing key would let the next opening record a number
      // again.
      if (storedAtOpening.has(key)) storedAtOpening.set(key, 0)
    },
    close,
    noteUse,
  }
}
