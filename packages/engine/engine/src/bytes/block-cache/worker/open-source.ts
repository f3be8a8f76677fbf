/*
 * Keeps the blocks of one source in a payload file, with an index file that tells which payload
 * slot holds which block. `openSource` takes the lock, opens the files and hands out an
 * `OpenSource`, the state that the other functions share and change. A written block goes into the
 * payload at once and waits in `pending`; `commitSource` then writes the index entries, and its
 * caller clears `pending` afterwards. `closeSource` drops what is still pending, so a commit has
 * to come before it.
 */
import {
  blockCountOf,
  blockLengthOf,
  EMPTY_SLOT,
  emptyBlockIndex,
  hasSoundSlots,
  HEADER_BYTES,
  parseBlockIndex,
  slotLimitOf,
} from './block-index.ts'
import type { BlockIndex, SourceShape } from './block-index.ts'
import { lockNameOf, openDirectory, openSourceFiles, takeLock } from './cache-directory.ts'
import { readBytes, writeBytes, writeTime } from './checked-file.ts'
import type { SyncFile } from './checked-file.ts'

type PendingWrite = { slot: number; bytes: Uint8Array<ArrayBuffer> }

/** A source whose lock and files this worker holds. */
export type OpenSource = SourceShape & {
  payload: SyncFile
  index: SyncFile
  used?: SyncFile
  slots: Uint32Array
  nextSlot: number
  /** Payloads that no index entry points to yet. */
  pending: Map<number, PendingWrite>
  /** As listed by the index when it was opened. */
  storedBytes: number
  releaseLock: () => void
}

/**
 * `'held'` means that the lock or one of the files is in use elsewhere; undefined means that no
 * files were found, or that a reader met no usable index.
 */
export type Opening = OpenSource | 'held' | undefined

const isHeldElsewhere = (error: unknown): boolean =>
  error instanceof DOMException && error.name === 'NoModificationAllowedError'

/**
 * An index of another length, for another size or block size, or with slots that do not fit the
 * payload counts as no index: a writer then starts afresh and a reader gets nothing.
 */
const readIndex = (shape: SourceShape, index: SyncFile, payload: SyncFile) => {
  const length = index.getSize()
  if (!Number.isSafeInteger(length) || length < 0) {
    throw new Error(`Invalid cache index size ${length}`)
  }
  if (length !== HEADER_BYTES + 4 * blockCountOf(shape)) return undefined
  const parsed = parseBlockIndex(readBytes(index, 0, length))
  const isOfSource = parsed?.size === shape.size && parsed.blockSize === shape.blockSize
  return parsed && isOfSource && hasSoundSlots(parsed, payload.getSize()) ? parsed : undefined
}

/**
 * The emptied index is flushed before the payload is cut. In the other order, a stop in between
 * could leave old entries that point past the end of the payload.
 */
const startAfresh = (shape: SourceShape, index: SyncFile, payload: SyncFile): BlockIndex => {
  const empty = emptyBlockIndex(shape)
  writeBytes(index, 0, empty)
  index.truncate(empty.length)
  index.flush()
  payload.truncate(0)
  return { ...shape, slots: new Uint32Array(blockCountOf(shape)).fill(EMPTY_SLOT), storedBytes: 0 }
}

type OpenRequest = SourceShape & { namespace: string; fileId: string; isWriting: boolean }

const openLocked = async (
  { size, blockSize, isWriting }: OpenRequest,
  files: NonNullable<Awaited<ReturnType<typeof openSourceFiles>>>,
  releaseLock: () => void,
): Promise<Opening> => {
  const opened: SyncFile[] = []
  const open = async (handle: FileSystemFileHandle): Promise<SyncFile> => {
    const file = await handle.createSyncAccessHandle()
    opened.push(file)
    return file
  }
  const giveUp = (): void => {
    for (const file of opened) file.close()
    releaseLock()
  }
  try {
    const payload = await open(files.payload)
    const index = await open(files.index)
    const shape = { size, blockSize }
    const known = readIndex(shape, index, payload)
    if (!known && !isWriting) {
      giveUp()
      return undefined
    }
    const { slots, storedBytes } = known ?? startAfresh(shape, index, payload)
    const used = files.used && (await open(files.used))
    if (used && isWriting) writeTime(used, Date.now())
    // Slots are handed out in file order from here. With blocks of 1,000 bytes and a payload of
    // 2,500, the next slot is 3: the partly filled slot 2 may hold the short last block of the
    // source.
    const nextSlot = Math.ceil(payload.getSize() / blockSize)
    const pending = new Map<number, PendingWrite>()
    return { ...shape, payload, index, used, slots, nextSlot, pending, storedBytes, releaseLock }
  } catch (error) {
    giveUp()
    if (isHeldElsewhere(error)) return 'held'
    throw error
  }
}

/** Opens a source's files under its lock, making them only when something is to be written. */
export const openSource = async (request: OpenRequest): Promise<Opening> => {
  const { namespace, fileId, isWriting } = request
  const directory = await openDirectory(namespace, isWriting)
  const files = directory && (await openSourceFiles(directory, fileId, isWriting))
  if (!files) return undefined
  const releaseLock = await takeLock(lockNameOf(namespace, fileId))
  return releaseLock ? openLocked(request, files, releaseLock) : 'held'
}

export const readBlock = (
  source: OpenSource,
  block: number,
): Uint8Array<ArrayBuffer> | undefined => {
  const pending = source.pending.get(block)
  // A pending block is not in `slots` yet. The copy lets the caller change its bytes without
  // touching the pending ones.
  if (pending) return pending.bytes.slice()
  const slot = source.slots[block] ?? EMPTY_SLOT
  if (slot === EMPTY_SLOT) return undefined
  return readBytes(source.payload, slot * source.blockSize, blockLengthOf(source, block))
}

/** The bytes that wait for a commit since this write; undefined when there is no slot left. */
export const writeBlock = (
  source: OpenSource,
  block: number,
  bytes: Uint8Array<ArrayBuffer>,
): number | undefined => {
  const blockCount = blockCountOf(source)
  if (!Number.isInteger(block) || block < 0 || block >= blockCount) {
    throw new RangeError(`Block index ${block} out of range [0, ${blockCount})`)
  }
  const length = blockLengthOf(source, block)
  if (bytes.length !== length) {
    throw new Error(
      `Block ${block} write of ${bytes.length} bytes does not match block length ${length}`,
    )
  }
  if (source.slots[block] !== EMPTY_SLOT) return 0
  const pending = source.pending.get(block)
  // A second write of a pending block reuses its slot and adds 0 bytes. `nextSlot` moves on after
  // the write, so a write that throws uses up no slot.
  const slot = pending?.slot ?? source.nextSlot
  if (!pending && slot >= slotLimitOf(source)) return undefined
  writeBytes(source.payload, slot * source.blockSize, bytes)
  if (!pending) source.nextSlot += 1
  source.pending.set(block, { slot, bytes })
  return pending ? 0 : length
}

/** The payload reaches the disk before the index entries that point to it. */
export const commitSource = (source: OpenSource): void => {
  if (source.pending.size === 0) return
  source.payload.flush()
  const blocks = [...source.pending.keys()]
  const first = Math.min(...blocks)
  const last = Math.max(...blocks)
  // One write covers the span from the first to the last pending block. For blocks 3 and 6 that is
  // 16 bytes at `HEADER_BYTES` + 12, in which blocks 4 and 5 get the slots they already had.
  const view = new DataView(new ArrayBuffer(4 * (last - first + 1)))
  for (let block = first; block <= last; block += 1) {
    const slot = source.pending.get(block)?.slot ?? source.slots[block]!
    view.setUint32(4 * (block - first), slot, true)
  }
  writeBytes(source.index, HEADER_BYTES + 4 * first, new Uint8Array(view.buffer))
  source.index.flush()
  // Reached once the index is flushed, so a failed commit leaves `slots` as it was.
  for (const [block, { slot }] of source.pending) source.slots[block] = slot
}

/**
 * The lock goes last, when the handles are closed and the next holder can open the files.
 */
export const closeSource = (source: OpenSource): void => {
  source.pending.clear()
  for (const file of [source.used, source.index, source.payload]) file?.close()
  source.releaseLock()
}
