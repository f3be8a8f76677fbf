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

/** A title may end in ".30" or ".Paul", which no program would open. */
const FORMAT = /\.(mp4|m4v|mov|webm|mkv|avi|gif)$/i

/** A name that ends in a format keeps it; any other takes that of the hosted file. */
export function downloadFileName(name: string | undefined, hostedName: string): string {
  const given = name || hostedName
  const extension = FORMAT.exec(given) ?? /\.[a-z\d]{2,4}$/i.exec(hostedName)
  return videoFileNameOf(given.replace(FORMAT, ''), extension?.[0])
}
