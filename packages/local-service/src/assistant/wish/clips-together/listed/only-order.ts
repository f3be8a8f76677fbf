import { ORDINALS } from '../../../../requests/index.ts'

/** "Excuse me, two things: …", "quick one: …", "last thing, promise: …" */
const OPENING =
  /^\W*(?:(?:excuse me|sorry|hello|hi|hey|good (?:morning|evening|afternoon|day))\b(?: (?:again|everyone|everybody|there|hello)\b)?[^\p{L}\d]+)*(?:(?:quick one|(?:the |one )?(?:very )?last (?:thing|wish|request|one)(?:,? (?:i )?promised?)?(?=\s*[:–-])|(?:just )?(?:one|two|three|a few|a couple of) (?:(?:more|last|little|small|quick) )*(?:things?|requests?|wishes|favou?rs?))\s*[:,.–-]+\s*)?/iu

/** "The two with the music, I mean the Haydn and the Mozart, …": only what comes next counts. */
const MEANT = /(?<=^|[.!?;]\s+)(?<vague>[^.!?;]*?)\bi (?:mean|meant)\b[,:]?\s+/giu
const DOING =
  /\b(?:put|join|merge|combine|make|stick|glue|add|take|drop|in one|into one|together)\b/i

/** "One long one where the funny mishaps come one after the other, three or so" */
const IN_TURN =
  /\b(?:one|an?) (?:(?:long|longer|big|single) )?(?:one|clip|video|film|reel) (?:where|in which|with) (?:all )?(?:the )?(?<kind>[^.,;:!?]+?)(?: (?:come|comes|are|follow|play|run|stand|go))? (?:one after (?:the other|another)|back to back|in a row)(?:,? (?:with )?(?:about |maybe |say )?(?<count>two|three|four|five|six|\d)(?: or so| of them)?(?=\W*$|[.,;!?]))?/giu

/** "Can all 3 be one long video, too?" */
const BEING_ONE =
  /\b(?:can|could|should) (?<those>(?:all|both)(?: (?:of them|of these|the (?:two|three|four|five)|two|three|four|five|\d))?|they(?: all)?|these(?: \d)?) (?:be|become) (?:one|a single|a) (?:long |big |single )?(?:clip|video|film)\b/giu

/** "And a fourth with all three of them" */
const NEXT_OF_ALL =
  /\b(?:an?|the) (?:second|third|fourth|fifth|sixth|last)(?: one| clip| video)? (?=(?:with|of) (?:all|both)\b)/giu

/** "If the van isn't among them, take it anyway", where that is listed already */
const ANYWAY =
  /\bif [^.!?;,]+ (?:is|are)(?:n['’]?t| not) (?:among|one of|part of|in) (?:them|those|these|it)\b[^.!?;]*\banyway\b\W*/giu

/** "The goat, the loaf, each on its own, and one with both in full" says nothing that isn't so anyway. */
const AS_USUAL =
  /(?<=, [^.!?;:]+),? (?:each|all)(?: of (?:them|these|those))? (?:on (?:its|their) own|by (?:itself|themselves)|separately)(?=, | and\b)|(?<=\b(?:with|of) (?:all|both)\b[^.!?;:,]*) in full(?=\W*$|[.,;!?])/giu

/** "The same three as one film in the order van, baby, goat" */
const SAME_LISTED =
  /(?<=\bthe same (?:two|three|four|five|\d) (?:as|in) (?:one|a) (?:clip|video|film|reel)),? in (?:the|this) order:? (?=[^.!?;]+,)/giu

/** Only what a message orders, and how many stories a clip is to show of which it tells just the kind */
export const onlyOrder = (line: string): string =>
  line
    .replace(OPENING, '')
    .replaceAll(ANYWAY, '')
    .replaceAll(SAME_LISTED, ': ')
    .replaceAll(AS_USUAL, '')
    .replaceAll(MEANT, (words, vague: string) => (DOING.test(vague) ? words : ''))
    .replaceAll(BEING_ONE, 'put $<those> together in one video')
    .replaceAll(NEXT_OF_ALL, 'one video ')
    .replaceAll(/\b(?:the )?whole (?:thing|lot)(?= (?:as|in) one\b)/giu, 'all of them')
    .replaceAll(IN_TURN, (words: string, ...found: unknown[]) => {
      const { kind, count } = found.at(-1) as Record<string, string | undefined>
      // "The goat and the loaf one after the other" names them.
      return /\band\b|\bthe\b/i.test(kind!)
        ? words
        : `one video made of the ${count ?? 'three'} ${kind}`
    })

/** "The goat and the shoe are just right", "the finger one stays alone" orders nothing. */
const STAYING =
  /^\W*(?:(?:and|but|ok|no+)\W+)*(?!(?:can|could|make|put|take|keep|leave)\b)[^.!?,;]+? (?:(?:(?:can|should|must|may|will) )?(?:stays?|remains?)|is|are)(?: (?:on (?:its|their|his|her) own|of (?:its|their) own|alone|singles?|separate\w*|as (?:it is|they are)|too|there|in|just|really|right|fine|good|great|perfect|lovely|ok(?:ay)?|please))*\W*$/iu
export const onlyStays = (text: string): boolean => STAYING.test(text)

/** "The third should be several mishaps in one video", "the first one put together of three: …" */
const IN_PLACE = new RegExp(
  String.raw`^\W*(?:(?:but|and|no|so|sorry)\W+)*(?<place>(?:the|my) (?:${ORDINALS.join('|')}|last)(?: one| clip| video)?)(?:,? (?:(?:should|must|has to|needs to|was (?:meant|supposed) to|is to) (?:be|show)|(?:(?:is|was|to be) )?(?=(?:put together|made|joined) (?:of|from|out of)\b)))`,
  'iu',
)

/** The planned clip in whose place an order puts several together, and the order without it */
export function placeOrdered(order: string): { instead?: string; text: string } {
  const { 0: words, groups } = IN_PLACE.exec(order) ?? {}
  return words
    ? { instead: groups!.place, text: `one video ${order.slice(words.length).trim()}` }
    : { text: order }
}
