/** The index of a cached source: a header, then for each block the slot that holds it. */

export type SourceShape = { size: number; blockSize: number }

export type BlockIndex = SourceShape & {
  /** `EMPTY_SLOT` for a block that is not stored. */
  slots: Uint32Array
  storedBytes: number
}

export const HEADER_BYTES = 24
export const EMPTY_SLOT = 0xffff_ffff
const VERSION = 2
const LARGEST_FILE = 2 ** 31 - 1

export const blockCountOf = ({ size, blockSize }: SourceShape): number =>
  Math.ceil(size / blockSize)

export const blockLengthOf = ({ size, blockSize }: SourceShape, block: number): number =>
  Math.min(blockSize, size - block * blockSize)

export const slotLimitOf = ({ blockSize }: SourceShape): number =>
  Math.floor(LARGEST_FILE / blockSize)

const indexLengthOf = (shape: SourceShape): number => HEADER_BYTES + 4 * blockCountOf(shape)

const storedBytesOf = (shape: SourceShape, slots: Uint32Array): number =>
  slots.reduce(
    (sum, slot, block) => (slot === EMPTY_SLOT ? sum : sum + blockLengthOf(shape, block)),
    0,
  )

/** Undefined for anything that is not a whole index, whatever source it may be of. */
export const parseBlockIndex = (bytes: Uint8Array): BlockIndex | undefined => {
  if (bytes.length < HEADER_BYTES) return undefined
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)
  const [size, blockSize, version] = [0, 8, 16].map((at) => Number(view.getBigUint64(at, true)))
  const shape = { size: size!, blockSize: blockSize! }
  if (version !== VERSION || !(shape.blockSize > 0)) return undefined
  if (bytes.length !== indexLengthOf(shape)) return undefined
  const slots = Uint32Array.from({ length: blockCountOf(shape) }, (_, block) =>
    view.getUint32(HEADER_BYTES + 4 * block, true),
  )
  return { ...shape, slots, storedBytes: storedBytesOf(shape, slots) }
}

/** Whether every stored block has a slot of its own inside the payload file. */
export const hasSoundSlots = (index: BlockIndex, payloadBytes: number): boolean => {
  const stored = index.slots.filter((slot) => slot !== EMPTY_SLOT)
  const limit = Math.min(Math.ceil(payloadBytes / index.blockSize), slotLimitOf(index))
  return stored.every((slot) => slot < limit) && new Set(stored).size === stored.length
}

export const emptyBlockIndex = (shape: SourceShape): Uint8Array<ArrayBuffer> => {
  const bytes = new Uint8Array(indexLengthOf(shape)).fill(0xff)
  const view = new DataView(bytes.buffer)
  view.setBigUint64(0, BigInt(shape.size), true)
  view.setBigUint64(8, BigInt(shape.blockSize), true)
  view.setBigUint64(16, BigInt(VERSION), true)
  return bytes
}
