import type { ByteSource, RangeRuntime } from '../../bytes/index.ts'
import { createPauses } from '../../tasks/index.ts'
import { createByteWindow } from '../byte-window.ts'
import { LONGEST_HEADER_BYTES, readBoxHeader } from './boxes.ts'
import type { BoxHeader } from './boxes.ts'
import { addFragment } from './fragments.ts'
import { readMovie } from './movie.ts'
import type { Movie } from './movie.ts'

type SizedSource = ByteSource & { size: number }
type FoundBox = BoxHeader & { offset: number; end: number }

const LARGEST_MOVIE_BYTES = 268_435_456

type ReadView = (offset: number, length: number) => Promise<DataView>

const createViewReader = (runtime: RangeRuntime, source: SizedSource): ReadView => {
  const window = createByteWindow(runtime, source, source.size)
  return async (offset, length) => {
    const { buffer, byteOffset } = await window.read(offset, length)
    return new DataView(buffer, byteOffset, length)
  }
}

async function* topLevelBoxes(source: SizedSource, read: ReadView): AsyncGenerator<FoundBox> {
  const pauseIfDue = createPauses()
  let offset = 0
  while (offset < source.size) {
    await pauseIfDue()
    const headerBytes = Math.min(LONGEST_HEADER_BYTES, source.size - offset)
    const header = readBoxHeader(await read(offset, headerBytes))
    if (!header) return
    const end = Math.min(source.size, offset + (header.size ?? source.size - offset))
    yield { ...header, offset, end }
    offset = end
  }
}

/** Boxes that are too short for their fields fail without a word about the file. */
const namingDamage = <Result>(box: string, read: () => Result): Result => {
  try {
    return read()
  } catch (error) {
    if (!(error instanceof RangeError)) throw error
    throw new Error(`MP4 ${box} is damaged`, { cause: error })
  }
}

/**
 * The movie box with all samples. Media data are stepped over; when the movie box announces
 * fragments, the file is followed to its end.
 */
export const findMovie = async (source: SizedSource, runtime: RangeRuntime): Promise<Movie> => {
  const read = createViewReader(runtime, source)
  let movie: Movie | undefined
  for await (const { type, offset, size, end, headerBytes } of topLevelBoxes(source, read)) {
    const next = offset + (size ?? 0)
    if (!movie && type !== 'moov' && next > source.size) {
      throw new Error(`Invalid next MP4 metadata offset ${next} in ${source.id}`)
    }
    if (type !== 'moov' && type !== 'moof') continue
    // What is left of a movie box that is cut off would open as a video without its sound.
    if (type === 'moov' && next > source.size) continue
    const length = end - offset - headerBytes
    if (length > LARGEST_MOVIE_BYTES) {
      throw new Error(`MP4 ${type} box of ${source.id} claims ${length} bytes`)
    }
    const content = await read(offset + headerBytes, length)
    movie = namingDamage(`${type} box of ${source.id}`, () => {
      if (type === 'moof' && movie) addFragment(movie, content, offset, source.size)
      return type === 'moov' && !movie ? readMovie(content, source.size) : movie
    })
    if (movie && !movie.fragmentDefaults) return movie
  }
  if (!movie) throw new Error(`MP4 metadata was not found in ${source.id}`)
  return movie
}
