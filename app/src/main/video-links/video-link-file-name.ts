import { fittingFileName } from '../media-library/index.ts'

const MAX_TITLE_LENGTH = 120

const FORBIDDEN_CHARACTERS = /[<>:"/\\|?*\p{Cc}]+/gu
const HALF_A_CHARACTER_AT_END = /[\uD800-\uDBFF]$/

/** A file that is downloaded again next to an earlier one gets a number. */
const LONGEST_NUMBER = ' (999)'

const fileSafeTitleOf = (title: string): string =>
  title
    .replace(FORBIDDEN_CHARACTERS, ' ')
    .replace(/\s+/g, ' ')
    .trim()
    .slice(0, MAX_TITLE_LENGTH)
    .replace(HALF_A_CHARACTER_AT_END, '')
    .replace(/[\s.]+$/, '')

/** "Title [id].mp4", whatever the title holds. */
export const videoLinkFileNameOf = (
  { id, title }: { id: string; title: string },
  extension: string,
): string => {
  const safeTitle = fileSafeTitleOf(title)
  // A link that leads on to another site can bring an id with a path in it.
  const safeId = id.replace(FORBIDDEN_CHARACTERS, '_')
  if (safeTitle === '') return `${safeId}${extension}`
  const ending = ` [${safeId}]${extension}`
  return fittingFileName(`${safeTitle}${ending}`, LONGEST_NUMBER, ending)
}
