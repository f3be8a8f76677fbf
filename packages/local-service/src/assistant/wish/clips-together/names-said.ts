import { type Word, wordsWithTagsIn } from '../../../english/grammar.ts'
import { numbersIn, ORDINALS } from '../../../requests/index.ts'
import type { NamedClips } from '../named-clips/clip-names.ts'
import { placesCalled } from '../named-clips/clips-about.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import type { Words } from './clauses-said.ts'

/** Some words that may name clips; with an article, they surely do. */
export type NameSaid = Words & { isSure: boolean }

const EDGES = new Set(['first', 'last', 'middle', 'final', ...ORDINALS])
const ARTICLE = /^(?:the|my|our|that|those|these|his|her|its)$/
const ALL = /^(?:all|both|everything)$/
/** "The third one", "all of them" */
const GOING_ON = /^(?:ones?|clips?|of|them|these|those)$/
/** "The one with the dog", "those two about the sea" */
const TOLD_BY = /^(?:about|with|from|where|who|the|a|an|my)$/
/** What orders something or tells where it comes names no clip, though one may be called "She left us a parrot". */
const ORDERING =
  /^(?:front|back|vids?|n|else|order|lose|revers\w+|leave|keep|drop|cut|kick|throw|add|join|merge|show|well|right|after|before|behind|between|turn|swap|switch|flip|round|around|because|since|although|excuse|sorry|where|whether|which|who|drags?)$/

/** "The last", "first two", but not "ring last" */
const isCount = ({ plain }: Word, isArticle: boolean, next?: Word): boolean =>
  EDGES.has(plain)
    ? isArticle || /^(?:ones?|two|three|four|five|\d+)$/.test(next?.plain ?? '')
    : ALL.test(plain) || (plain !== 'one' && numbersIn(plain).length > 0)

/** "Dress" may be an order, and what a clip is called by is none. */
const isThing = ({ text, is }: Word, clips: NamedClips): boolean =>
  !is('Verb', 'Adverb', 'Comparative') || placesCalled(text, clips).length === 1

/** "She'd like it", "the other way round" */
const NO_NAME = /^(?:i|we|you|s?he|they|it)(?:['’]|$| )|\b(?:order|way)\b/i

/** "The oven bit" and "the bit with the oven" tell of the oven. */
const PIECE =
  /(?<=\S) (?:bits?|parts?|scenes?|sections?)$|^(?:bit|part|scene|section) (?:with|about|of|from) (?=\S)/i

/** "Ring last", "dress out" */
const FEW = 2

/** "Wedding first": what begins with a capital only there is no name of its own. */
const asWithin = (name: NameSaid, at: number): NameSaid =>
  at > 0 ? name : { ...name, text: name.text.charAt(0).toLowerCase() + name.text.slice(1) }

/** The words of a clause that may name clips: "the parrot and the first two" has two such names. */
export function namesSaidIn({ text, start }: Words, clips: NamedClips): NameSaid[] {
  const names: NameSaid[] = []
  let end = 0
  let isOpen = false
  let before = ''
  const words = wordsWithTagsIn(text)
  for (const [at, word] of words.entries()) {
    const { plain } = word
    const from = text.indexOf(word.text, end)
    end = from + word.text.length
    const isArticle = ARTICLE.test(before)
    // "The power cut"
    const isEvent: boolean = plain === 'cut' && isOpen && at === words.length - 1
    const isTelling: boolean = tellingIn(word.text).length > 0 && (isEvent || !ORDERING.test(plain))
    const isSaid = isArticle || words.length <= FEW || isThing(word, clips)
    const isCounted = before !== 'after' && isCount(word, isArticle, words[at + 1])
    const isOfKind = isArticle && /^(?:one|clip|video)$/.test(words[at + 1]?.plain ?? '')
    const isName: boolean =
      isCounted || (isTelling && isSaid) || (isArticle && (plain === 'one' || isOfKind))
    const last: NameSaid | undefined = isOpen ? names.at(-1) : undefined
    if (last && (isName || GOING_ON.test(plain))) last.text = text.slice(last.start - start, end)
    else if (isName)
      names.push({ text: word.text, start: start + from, isSure: isCounted || isArticle })
    const isUntold: boolean = last !== undefined && tellingIn(last.text).length === 0
    isOpen =
      isName || (last !== undefined && GOING_ON.test(plain)) || (isUntold && TOLD_BY.test(plain))
    before = plain
  }
  return names
    .filter((each) => each.text !== 'one' && !NO_NAME.test(each.text))
    .map((each) => ({ ...each, text: each.text.replace(PIECE, '') }))
    .map(asWithin)
}
