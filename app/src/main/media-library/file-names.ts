import { parse, join } from 'node:path'

/** What common file systems allow for one name, in UTF-8. */
const MAX_FILE_NAME_BYTES = 255

const characters = new Intl.Segmenter(undefined, { granularity: 'grapheme' })

const cutToBytes = (text: string, maxBytes: number): string => {
  if (Buffer.byteLength(text) <= maxBytes) return text
  let end = 0
  let bytes = 0
  for (const { segment, index } of characters.segment(text)) {
    bytes += Buffer.byteLength(segment)
    if (bytes > maxBytes) break
    end = index + segment.length
  }
  return text.slice(0, end).trimEnd()
}

/**
 * The name itself when it leaves room for the longest addition that it will get; else the part
 * before `ending` (the extension unless given) is cut between two characters.
 */
export const fittingFileName = (
  name: string,
  longestAddition: string,
  ending: string = parse(name).ext,
): string => {
  const room = MAX_FILE_NAME_BYTES - Buffer.byteLength(longestAddition + ending)
  return cutToBytes(name.slice(0, name.length - ending.length), room) + ending
}

/** "video.mp4", "video (1).mp4", "video (2).mp4" and so on. */
export const numberedPath = (path: string, attempt: number): string => {
  if (attempt === 0) return path
  const { dir, name, ext } = parse(path)
  return join(dir, `${name} (${attempt})${ext}`)
}
