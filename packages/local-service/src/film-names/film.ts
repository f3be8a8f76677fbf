import { tellingStemsIn } from '../english/words.ts'
import type { StoredMedia } from '../media/media-record.ts'

export type Film = Pick<StoredMedia, 'mediaId' | 'name' | 'fileName'>

export const idsOf = (films: Film[]): string[] => films.map(({ mediaId }) => mediaId)

/** As people see it */
export const nameOf = ({ name, fileName }: Film): string =>
  (name ?? fileName).replace(/\.[a-z]\w{1,4}$/i, '')

/** What many files are called tells none from the others. */
const GENERAL = /^(?:video|film|movi|record|final|copi|new|edit|clip|part|version|raw|\d{1,2})$/

/** Whether all that somebody names is in the name of a film. */
export function isNameOf(stems: string[], film: Film): boolean {
  const name = nameOf(film).replaceAll('_', ' ')
  // "Goal 3" is called "goal3.mp4".
  const own = [name, name.replaceAll(/(?<=\p{L})(?=\d)|(?<=\d)(?=\p{L})/gu, ' ')].flatMap(
    tellingStemsIn,
  )
  return stems.every((stem) => own.includes(stem)) && stems.some((stem) => !GENERAL.test(stem))
}

/** "42" is "IMG_2042", too. */
export const isNumbered = (film: Film, digits: string): boolean =>
  nameOf(film)
    .match(/\d+/g)
    ?.some(
      (number) =>
        Number(number) === Number(digits) || (/\d{2}$/.test(digits) && number.endsWith(digits)),
    ) ?? false
