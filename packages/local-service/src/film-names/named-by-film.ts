import { wordsWithTagsIn } from '../english/grammar.ts'
import { NUMBER_WORDS } from '../english/numbers-said.ts'
import { stemOf, tellingStemsIn } from '../english/words.ts'
import { FILM_WORD, filmWordOf } from './film-words.ts'
import { type Film, FILM, isNameOf, KIND } from './film.ts'

const WORD = FILM_WORD.source
const COUNT = String.raw`(?:\d+|${NUMBER_WORDS.join('|')})`
const IS_FILM = new RegExp(`^(?:${FILM}|${KIND})$`, 'i')
/** "The first film, the one about the harbour" is named once. */
const DESCRIBED = new RegExp(
  String.raw`(${WORD}), the (?:one|${FILM}) (?:about|with|where|from) [^,.;!?]+`,
  'g',
)
/** "The captain's sheep", and "the captains sheep" */
const OWN =
  /\b(?:the )?(\p{L}{3,}?)(['’]s|s['’]?) (?!stor(?:y|ies)|bits?|parts?|clips?|ones?)(\p{L}{3,})\b/giu

const START = '(?:opening|beginning|start|first (?:few )?(?:words|lines|sentences?))'
const BEGINNING = new RegExp(
  String.raw`\b(?:the )?(?:very )?${START} (?:of|about) (${WORD})|\b(?:the )?(${WORD})(?:, its(?: very)?)? ${START}\b`,
  'gi',
)
/** "From the interview, the beginning of the interview" */
const TWICE = new RegExp(String.raw`\babout (${WORD}),? (?:\p{L}+ )?(?=the beginning of \1)`, 'gu')
/** "One from the interview about the dog" */
const ABOUT = new RegExp(
  String.raw`\babout (${WORD}) about ([^,.;!?]+?)(?= (?:and|but|please)\b|[,.;!?]|$)`,
  'gi',
)
/** "2 from the interview, one with the dog" */
const ONE_OF_THEM = new RegExp(
  String.raw`(\b${COUNT}(?: more)?(?: \p{L}+)? about ${WORD}), one (?:with|about|of) (?!${WORD}|them\b)`,
  'giu',
)
/** "The beginning of the talk, the first 20 seconds of it" */
const TIMED = new RegExp(
  String.raw`(the beginning of ${WORD}), the first ([\p{L}\d]+ (?:seconds?|minutes?))[^,.;!?]*`,
  'gu',
)

/** "Leave the wedding alone" */
const ALONE = /\b(leave|keep) (?:the )?([\p{L}\p{N} ]+?)( alone| as (?:it|they) (?:is|are))\b/giu
const THE_COUNTED = new RegExp(String.raw`\bthe (${COUNT}) (?:about|of) (${WORD})`, 'gi')
const THE_ONES = new RegExp(String.raw`\b(the|both|all) (?:ones|clips) about (${WORD})`, 'gi')
const OF_NAMED = /\b(\p{Lu}\p{L}+)['’]s(?=\s*(?:[,.;!?]|$|(?:and|or|but)\b))/gu
const OF_SPEAKER =
  /\b(?:hers|his(?= (?:to|can|could|should|must|are|is|need|stay|too|as)\b|\s*(?:[,.;!?]|$)))\b/gi

/** The only film that is so, by its word */
function wordOf(films: Film[], is: (film: Film) => boolean | undefined): string | undefined {
  const [film, other] = films.filter(is)
  return film && !other ? filmWordOf(film.mediaId) : undefined
}

/** "The captains sheep" and "bevs shed", but not "the clients pay" */
function isOwned(name: string, behind: string): boolean {
  const [person] = wordsWithTagsIn(name[0]!.toUpperCase() + name.slice(1))
  if (person?.is('Person')) return true
  const [, , thing] = wordsWithTagsIn(`the ${behind.replace(/^the /i, '')}`)
  return thing?.is('Noun') === true && !thing.is('Pronoun', 'Verb')
}

/** "The captain's sheep" are told of in his film, and "the beginning of Anna's talk" is where that begins. */
export const withPartsSpelt = (text: string, films: Film[]): string =>
  text
    .replaceAll(DESCRIBED, '$1')
    .replaceAll(OWN, (words, name, sign, thing, at) => {
      const film = wordOf(films, ({ called }) => called?.stems.includes(stemOf(name)))
      const isSaid = /^['’]/.test(sign) || isOwned(name, text.slice(at).split(/[,.;!?]/)[0]!)
      if (!film || !isSaid) return words
      return IS_FILM.test(thing) ? film : `the ${film} ${thing}`
    })
    .replaceAll(BEGINNING, (_, film, owner) => `the beginning of ${film ?? owner}`)
    .replaceAll(TWICE, '')
    .replaceAll(ABOUT, 'about $2 of $1')
    .replaceAll(ONE_OF_THEM, '$1, one of them about ')
    .replaceAll(TIMED, '$1, $2')

/** "The two from the interview", "Anna's", "his": clips that are there, by the film that they show */
export function withClipsSpelt(text: string, films: Film[]): string {
  const onesOf = (words: string, is: (film: Film) => boolean | undefined): string => {
    const film = wordOf(films, is)
    return film ? `the ${film} ones` : words
  }
  return text
    .replaceAll(THE_COUNTED, 'the $1 $2 ones')
    .replaceAll(THE_ONES, '$1 $2 ones')
    .replaceAll(ALONE, (words, verb, name, alone) => {
      const ones = onesOf('', (film) => isNameOf(tellingStemsIn(name), film))
      return ones ? `${verb} ${ones}${alone}` : words
    })
    .replaceAll(OF_NAMED, (words, name) => onesOf(words, (film) => isNameOf([stemOf(name)], film)))
    .replaceAll(OF_SPEAKER, (words) => {
      const speaker = /^his$/i.test(words) ? 'he' : 'she'
      return onesOf(words, ({ called }) => called?.speaker === speaker)
    })
}
