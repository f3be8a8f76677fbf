import type { FileHandle } from 'node:fs/promises'

/** From the name of an MP4 track's header to its turn and size. */
const MATRIX_OFFSET = 44

/**
 * Lets players turn the first picture of an MP4 clockwise. No option of ffmpeg does it in all of its
 * versions.
 */
export const turnPicture = async (file: FileHandle, degrees: number): Promise<void> => {
  const bytes = await file.readFile()
  const header = bytes.indexOf('tkhd', bytes.lastIndexOf('moov'))
  const turn = (degrees / 180) * Math.PI
  const [cosine, sine] = [Math.cos(turn), Math.sin(turn)].map((part) => Math.round(part * 65_536))
  const matrix = Buffer.alloc(20)
  matrix.writeInt32BE(cosine!, 0)
  matrix.writeInt32BE(sine!, 4)
  matrix.writeInt32BE(-sine!, 12)
  matrix.writeInt32BE(cosine!, 16)
  await file.write(matrix, 0, matrix.length, header + MATRIX_OFFSET)
}

const DECODER_SETTINGS = Buffer.from('05808080', 'hex')

/** Says of the AAC in an MP4 that it is of the profile "Main", which holds all that "LC" may hold. */
export const callSoundMain = async (file: FileHandle): Promise<void> => {
  const bytes = await file.readFile()
  const settings = bytes.indexOf(DECODER_SETTINGS, bytes.lastIndexOf('esds')) + 5
  await file.write(Buffer.from([(1 << 3) | (bytes[settings]! & 7)]), 0, 1, settings)
}

const FRAME_DURATION = Buffer.from('23e383', 'hex')
const EMPTY_ELEMENT = 0xec
const SIZE_MARK = 0x80

/** Takes the frame rate out of a WebM file, which some versions of ffmpeg state and others leave out. */
export const forgetFrameRate = async (file: FileHandle): Promise<void> => {
  const bytes = await file.readFile()
  const start = bytes.indexOf(FRAME_DURATION)
  if (start < 0) return
  const valueLength = bytes[start + FRAME_DURATION.length]! & ~SIZE_MARK
  const emptyLength = FRAME_DURATION.length + 1 + valueLength - 2
  await file.write(Buffer.from([EMPTY_ELEMENT, SIZE_MARK | emptyLength]), 0, 2, start)
}

/** Metadata of a JPEG that say only: a quarter turn clockwise. */
const QUARTER_TURN = 'ffe100224578696600004d4d002a00000008000101120003000000010006000000000000'

/** Has viewers turn a JPEG, as phones held upright do. */
export const turnPhoto = async (file: FileHandle): Promise<void> => {
  const bytes = await file.readFile()
  const start = 2
  const turned = [Buffer.from(QUARTER_TURN, 'hex'), bytes.subarray(start)]
  await file.write(Buffer.concat(turned), 0, undefined, start)
}
