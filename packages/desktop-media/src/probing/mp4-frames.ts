import { open } from 'node:fs/promises'
import type { FileHandle } from 'node:fs/promises'

import { addFragment, readMovie } from '@kavrix/engine/mp4-tables'
import type { Movie, SampleColumns } from '@kavrix/engine/mp4-tables'

import { boxesOf, read } from './mp4-boxes.ts'
import type { Box } from './mp4-boxes.ts'

const LARGEST_MOVIE_BYTES = 268_435_456

const contentOf = async (file: FileHandle, { start, end }: Box): Promise<DataView> => {
  if (end - start > LARGEST_MOVIE_BYTES) throw new RangeError('MP4 metadata are too large')
  const { buffer, byteOffset, length } = await read(file, start, end - start)
  return new DataView(buffer, byteOffset, length)
}

/** Everything but the frames' own bytes, which are stepped over. */
const readTables = async (file: FileHandle, size: number): Promise<Movie | undefined> => {
  let movie: Movie | undefined
  for await (const box of boxesOf(file, 0, size)) {
    if (box.type === 'moov') movie ??= readMovie(await contentOf(file, box), size)
    if (box.type === 'moof' && movie) {
      addFragment(movie, await contentOf(file, box), box.offset, size)
    }
    if (movie && !movie.fragmentDefaults) return movie
  }
  return movie
}

export type Mp4Frames = {
  /** The H.264 frames as the editor engine lists them, in decode order. */
  frames: SampleColumns
  /** A download broke off: the last frames or sounds are listed, but not there. */
  isCutOff: boolean
}

const reachesBeyond = (fileSize: number, { offsets, sizes }: SampleColumns): boolean =>
  offsets.some((offset, sample) => offset + sizes[sample]! > fileSize)

export const readMp4Frames = async (path: string): Promise<Mp4Frames | undefined> => {
  await using file = await open(path)
  const { size } = await file.stat()
  // The engine says what is wrong with tables that contradict themselves.
  const movie = await readTables(file, size).catch(() => undefined)
  const frames = movie?.tracks.find(({ codec }) => codec.startsWith('avc'))?.columns.finish()
  if (!movie || !frames) return undefined
  const isCutOff = movie.tracks.some(({ columns }) => reachesBeyond(size, columns.finish()))
  return { frames, isCutOff }
}

export const hasEqualTimes = ({ times }: SampleColumns): boolean =>
  times.toSorted().some((time, place, ordered) => time === ordered[place - 1])
