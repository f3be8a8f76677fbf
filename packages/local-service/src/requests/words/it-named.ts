import { wordsWithTagsIn } from '../../english/grammar.ts'
import { namesStory } from '../marked/names-listed.ts'

const CLIP = '(?:clips?|videos?|reels?|shorts?|ones?|stor(?:y|ies)|something|moments?)'
/** But not "one about her dog" */
const ABOUT_IT = new RegExp(
  String.raw`(?<=\b${CLIP} (?:about|on) )(?:it|him|them|(?:that|this|her)(?=\W*$|[,.;:!?\u23ce]| (?:and|plus)\b))\b`,
  'iu',
)
const ARTICLE = /\b(?:the|our|my|his|her|their) /giu

/** What a text names last, from its article on: "the anniversary of | the boiler accident" */
function lastNamed(text: string): { start: number; name: string } | undefined {
  for (const { index, 0: article } of [...text.matchAll(ARTICLE)].toReversed()) {
    const [clause = ''] = /^[^,.;:!?\u23ce]*/u.exec(text.slice(index + article.length))!
    const words = wordsWithTagsIn(clause)
    // What stands behind an article or an adjective is a thing, whatever else it may be: "the flood".
    const end = words.findIndex(
      (word, at) =>
        at > 0 &&
        !words[at - 1]!.is('Adjective') &&
        (!word.is('Noun') || word.is('Pronoun', 'Verb', 'Date')),
    )
    const name =
      article + (end < 0 ? words : words.slice(0, end)).map((word) => word.text).join(' ')
    if (text.startsWith(name, index) && namesStory(name)) return { start: index, name }
  }
  return undefined
}

/** "For the jubilee of the fire, one clip about it": whoever orders the first clips wants one of what they have just named. */
export function withItNamed(text: string): string {
  const found = ABOUT_IT.exec(text)
  const named = found && lastNamed(text.slice(0, found.index))
  if (!named) return text
  const { 0: it, index } = found
  const before = text.slice(0, index)
  const { start, name } = named
  return (
    before.slice(0, start) +
    it +
    before.slice(start + name.length) +
    name +
    text.slice(index + it.length)
  )
}
