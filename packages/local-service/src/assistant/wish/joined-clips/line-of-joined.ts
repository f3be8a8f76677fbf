import { wordsWithTagsIn } from '../../../english/grammar.ts'
import {
  messageLineOf,
  type Present,
  readingOf,
  withShortWordsSpelt,
} from '../../../requests/index.ts'
import { COMPILED } from '../clips-together/compilations.ts'

/** "Throw that one away and make it anew out of clips 1 and 3" */
const THROWN_FOR_NEW =
  /\b(?:throw|drop|scrap|delete|bin|ditch|lose) (?:(?:that|this)(?: one)?|it|((?:the|my|clip) [^.,;:!?]{1,30}?))(?: away| out)?,? and (?:make|do|build|cut) (?:it|that|this)(?: one)? (?:anew|again|new|afresh)\b/giu

/** "Redo the wide one from the new clips: bread, goose" */
const REDONE =
  /\b(re(?:do|make|build|cut) (?:(?:the|my|our) [^.,;:!?]{1,30}?|clip \d+))(?: (?:from|out of|with)(?: (?:the|these|my))?(?: \p{L}+)? (?:clips|ones|stories))?: */giu

const IT_COMES = String.raw`, (?:and )?(?:it|that one) (?:comes|goes|belongs|should (?:come|go|be))(?= (?:first|second|third|fourth|last|after|before|behind|at)\b)`
/** "You forgot the loaf, it comes second" */
const FORGOTTEN = new RegExp(
  String.raw`\byou(?:['’]ve| have)? forg[eo]t(?:ten)?(?= )([^.,;:!?]+)${IT_COMES}`,
  'giu',
)

/** "The piano, that's the one with the snow groomer, comes second" */
const WHICH =
  /(?<=\p{L}), that['’]?s the (?:one|story|clip) (?:with|about|of|where) [^.,;:!?]+(?=,)/giu

/** "The opener the other way round", but not "the goat is the opener" */
const OPENER =
  /(?<=\bin )the opener\b|\bthe opener(?=:|,? (?:(?:in )?the other way|with(?:out)? (?:the|clip)\b))/gi

/** "Trailer without the ring" */
const BARE = new RegExp(String.raw`(?<=^|[.;!?] )(?=${COMPILED} without\b)`, 'giu')

/** "1) Swap the goat … 2) Without the roof" numbers what is to be done, and no clips. */
const NUMBERING = /(?<=^|[.!?;]\s+)\d{1,2}[).] (?=\p{L})/gu

/** "…, and put other stories of his in: the dog instead of the cheese" tells next which ones. */
const OTHERS_NEXT =
  /,? (?:and )?(?:put|use|take|add|show) (?:in )?other (?:stories|ones|parts|bits)\b[^.:;!?]*(?=: [^.:;!?]*\binstead of\b)/giu

/** "Is there room for the jam in the same film?" */
const HAVING_ROOM =
  /\b(?:(?:whether|if) )?(?:is there|there['’]?s|there is|you have|we have)(?: (?:still|also|any|some|a bit of|maybe))* (?:a )?(?:place|room|space) for\b/giu

/** What a message says, in the words that clips which show several are told by */
export const lineOfJoined = (message: string): string =>
  withShortWordsSpelt(messageLineOf(message))
    // "Aardvark → parrot → lion"
    .replaceAll(/[=-]?>|→/g, (arrow) => ','.padEnd(arrow.length))
    .replaceAll(NUMBERING, '')
    .replaceAll(HAVING_ROOM, 'add')
    .replaceAll(THROWN_FOR_NEW, (_, name = 'it') => `make ${name} anew`)
    .replaceAll(OPENER, 'the long one')
    .replaceAll(BARE, 'the ')
    .replaceAll(REDONE, '$1 from ')
    .replaceAll(WHICH, '')
    .replaceAll(OTHERS_NEXT, '')
    .replaceAll(FORGOTTEN, 'add$1')
    .replaceAll(new RegExp(IT_COMES, 'giu'), '')

/** "Wilma has watched it with me, she's so happy! …": what somebody only tells before their orders names no story. */
export function withoutTalk(line: string, present: Present): string {
  const [first = '', ...others] = line.split(/(?<=[.!])\s+/)
  if (others.length === 0) return line
  const { acts } = readingOf(first, present)
  const isTold = wordsWithTagsIn(first).some(({ is }) => is('Verb'))
  return isTold && acts.every((act) => act === 'chat')
    ? withoutTalk(others.join(' '), present)
    : line
}
