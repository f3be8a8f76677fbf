/**
 * Wraps bytes in a gzip member synchronously: a fixed header, stored blocks that each follow a
 * five-byte head, then the checksum and the length.
 */
const HEADER = [0x1f, 0x8b, 8, 0, 0, 0, 0, 0, 0, 0xff]
const BLOCK_BYTES = 65_535
const BLOCK_HEAD_BYTES = 5
const TRAILER_BYTES = 8

const CRC_TABLE = Uint32Array.from({ length: 256 }, (_, byte) => {
  let crc = byte
  for (let bit = 0; bit < 8; bit += 1) crc = crc & 1 ? 0xedb88320 ^ (crc >>> 1) : crc >>> 1
  return crc
})

/**
 * The bit operators work on signed numbers, so the last shift makes the result unsigned.
 */
const crc32 = (data: Uint8Array): number =>
  ~data.reduce((crc, byte) => CRC_TABLE[(crc ^ byte) & 0xff]! ^ (crc >>> 8), -1) >>> 0

/** A gzip member without compression: a page that unloads cannot wait for a compressor. */
export const gzipStored = (data: Uint8Array): Uint8Array<ArrayBuffer> => {
  // Empty data still needs one final block. 70,000 bytes take two, of 65,535 and 4,465, and make a
  // member of 70,028.
  const blocks = Math.max(1, Math.ceil(data.length / BLOCK_BYTES))
  const length = HEADER.length + blocks * BLOCK_HEAD_BYTES + data.length + TRAILER_BYTES
  const member = new Uint8Array(length)
  const view = new DataView(member.buffer)
  member.set(HEADER)
  let at = HEADER.length
  for (let index = 0; index < blocks; index += 1) {
    const block = data.subarray(index * BLOCK_BYTES, (index + 1) * BLOCK_BYTES)
    // Only the last block carries the final flag.
    member[at] = Number(index === blocks - 1)
    view.setUint16(at + 1, block.length, true)
    // A stored block repeats its length as a complement; setUint16 keeps the low 16 bits.
    view.setUint16(at + 3, ~block.length, true)
    member.set(block, at + BLOCK_HEAD_BYTES)
    at += BLOCK_HEAD_BYTES + block.length
  }
  view.setUint32(at, crc32(data), true)
  view.setUint32(at + 4, data.length, true)
  return member
}
