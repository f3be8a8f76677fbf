import type { FileHandle } from 'node:fs/promises'

/** Where the content of the last box of this type begins: that of the sound, the last track. */
const lastBox = (bytes: Buffer, type: string): number =>
  bytes.lastIndexOf(type, undefined, 'latin1') + 4

/**
 * Puts several pieces of sound into one packet, as phones do and ffmpeg never would. The sound must
 * lie in the file in one run, in pieces of one size.
 */
export const groupSoundPackets = async (file: FileHandle, pieces: number): Promise<void> => {
  const bytes = await file.readFile()
  const change = (offset: number, factor: number): void => {
    bytes.writeUInt32BE(bytes.readUInt32BE(offset) * factor, offset)
  }
  const [sizes, durations, chunks] = ['stsz', 'stts', 'stsc'].map((type) => lastBox(bytes, type))
  change(sizes! + 4, pieces)
  change(sizes! + 8, 1 / pieces)
  change(durations! + 8, 1 / pieces)
  change(durations! + 12, pieces)
  change(chunks! + 12, 1 / pieces)
  await file.write(bytes, 0, bytes.length, 0)
}
