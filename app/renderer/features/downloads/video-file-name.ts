const EXTENSION = '.mp4'
/** File systems count the bytes of a name. */
const LONGEST_NAME_BYTES = 255

/** A name that the desktop accepts for the video of a project with any title. */
export function videoFileNameOf(title: string): string {
  const stem = title.replaceAll(/[/\\\p{Cc}]/gu, '-').trim() || 'video'
  const room = new Uint8Array(LONGEST_NAME_BYTES - EXTENSION.length)
  const { read } = new TextEncoder().encodeInto(stem, room)
  return stem.slice(0, read) + EXTENSION
}
