/** File systems count the bytes of a name. */
const LONGEST_NAME_BYTES = 255
/** What is left of a name once the desktop has taken out the signs that some systems refuse. */
const LASTING_SIGN = /[^<>:"|?*.\s]/

/** A name that the desktop accepts for the video of a project with any title. */
export function videoFileNameOf(title: string, extension = '.mp4'): string {
  const cleaned = title.replaceAll(/[/\\\p{Cc}]/gu, '-').trim()
  const stem = LASTING_SIGN.test(cleaned) ? cleaned : 'video'
  const room = new Uint8Array(LONGEST_NAME_BYTES - extension.length)
  const { read } = new TextEncoder().encodeInto(stem, room)
  return stem.slice(0, read) + extension
}
