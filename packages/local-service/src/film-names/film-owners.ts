import { countedItemsIn } from '../english/counted-items.ts'
import { respelt } from '../english/respelt.ts'
import { AMOUNT } from '../english/words.ts'
import { mentionsIn } from './film-mentions.ts'
import { CLIP_NOUN } from './film-nouns.ts'
import { FILM_ORDINALS, filmsAt } from './film-references.ts'
import { filmWordOf } from './film-words.ts'
import type { Film } from './film.ts'

/** What is written beside the name of a film is taken from it: "Bakery: 2 clips", "4 keynote, 2 panel". */
export function withoutLabels(text: string, films: Film[]): string {
  const isFilm = (name: string): boolean => {
    const film = filmsAt(name, { films })
    return film?.films.length === 1 && film.end === name.length
  }
  const items = countedItemsIn(text).filter(
    ({ name, start, end }) =>
      // "Take 2" is the name of one.
      isFilm(name) && !isFilm(text.slice(start, end)),
  )
  // "2 dogs" are no film, unless another one has its number, too.
  const told = items.filter(({ isBare }) => !isBare || items.length > 1)
  return respelt(text, told, ({ wanted, name }) => `${wanted} from ${name}`)
}

const ORDINAL = `(?:${[...FILM_ORDINALS, 'last', 'other'].join('|')})`
const RESULT = `(?:${CLIP_NOUN}|ones?)`
/** "Kim's second clip", "2 keynote clips" */
const BEHIND = new RegExp(
  String.raw`^(?:['’]s?)? (?<clips>(?:(?:${ORDINAL}|\d+) )*${RESULT})\b`,
  'i',
)
/** "The second clip from Kim" */
const AHEAD = new RegExp(
  String.raw`(?:\bthe )?\b(?<clips>${ORDINAL} ${RESULT}) (?:of|from|for) (?:the |my |our )?$`,
  'i',
)
/** What stands in front of clips that are counted, or told by a word of their own */
const COUNTING = new RegExp(String.raw`\b(?:zero|${AMOUNT}|an?|more|the|my|our|all) $`, 'i')
const PLACE = /\b(?:of|from|out of|for|in|about|on|where|when|with) (?:(?:the|my|our) )?$/i
const isOrdinal = (clips: string): boolean => new RegExp(`^${ORDINAL} `, 'i').test(clips)

/**
 * "2 keynote clips" are "2 clips from keynote". Of finished clips, "Kim's second clip" is the second one of
 * that film, and "Kim" alone are all of them.
 */
export function withoutOwners(text: string, films: Film[], isOfClips: boolean): string {
  let [spelt, at] = ['', 0]
  for (const mention of mentionsIn(text, { films })) {
    const { films: named, isCalledFilm, isName, isWholeName, start, end } = mention
    const [film, other] = named
    const isOwner = isName && /['’]s? /.test(text.slice(end - 2, end + 3))
    if (!film || other || !(isCalledFilm || isWholeName || isOwner)) continue
    const before = text.slice(at, start)
    const behind = BEHIND.exec(text.slice(end))
    const ahead = isOfClips && !behind && AHEAD.exec(before)
    const clips = (ahead || behind)?.groups!.clips ?? 'clips'
    if (!behind && !ahead && (!isOfClips || PLACE.test(before))) continue
    const opening = ahead ? before.slice(0, ahead.index) : before
    const article = COUNTING.test(opening) ? '' : 'the '
    const told =
      isOfClips && isOrdinal(clips)
        ? clips.replace(' ', ` ${filmWordOf(film.mediaId)} `)
        : `${clips} from ${text.slice(start, end)}`
    spelt += opening + article + told
    at = end + (behind?.[0].length ?? 0)
  }
  return spelt + text.slice(at)
}
