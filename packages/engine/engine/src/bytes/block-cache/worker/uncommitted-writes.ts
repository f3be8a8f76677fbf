import { blockLengthOf } from './block-index.ts'
import { commitSource, writeBlock } from './open-source.ts'
import type { OpenSource } from './open-source.ts'

/** Writes are committed at once when this much waits for it. */
const MOST_UNCOMMITTED_BYTES = 8_388_608

/** Blocks whose bytes are in a file, but not yet in its index. */
export type UncommittedWrites = {
  readonly areWaiting: boolean
  /** Gives the bytes that this added, none for a block that was there; undefined when it cannot be. */
  add(source: OpenSource, block: number, bytes: Uint8Array<ArrayBuffer>): number | undefined
  commit(): void
  /** Forgets those of a source that is being closed. */
  drop(source: OpenSource): void
}

export const createUncommittedWrites = (): UncommittedWrites => {
  const sources = new Set<OpenSource>()
  let waitingBytes = 0

  const commit = (): void => {
    const failures: unknown[] = []
    for (const source of sources) {
      try {
        commitSource(source)
      } catch (error) {
        failures.push(error)
      }
      source.pending.clear()
    }
    sources.clear()
    waitingBytes = 0
    if (failures.length > 0) throw failures[0]
  }

  return {
    get areWaiting() {
      return sources.size > 0
    },
    add(source, block, bytes) {
      const added = writeBlock(source, block, bytes)
      if (source.pending.size > 0) sources.add(source)
      waitingBytes += added ?? 0
      if (waitingBytes >= MOST_UNCOMMITTED_BYTES) commit()
      return added
    },
    commit,
    drop(source) {
      if (!sources.delete(source)) return
      for (const block of source.pending.keys()) waitingBytes -= blockLengthOf(source, block)
    },
  }
}
