import { partedBySentences } from '../../joined-clips/sentences-cut.ts'
import { COMPILED } from '../compilations.ts'

const CLIP = '(?:one|clip|video)'
const NAME = String.raw`(?:the|my|our) (?!start|beginning|front|end|back)[^.,;:!?]+?`
/** "The goat one", "clip 3" */
const ONE = String.raw`(?:${NAME} ${CLIP}|(?:clip|number|video) \d+)`
const ADDING = '(?:put|add|stick|attach|append|tack|glue|hang)'

/** Words that make one clip of two, the one that comes first called `one` */
const WORDINGS = [
  // "The duck one is too short, put the bus story behind it"
  String.raw`(?<one>\b(?:the|my|our) [^.,;:!?]{2,40}?) (?:is|was|feels|seems|looks)(?: (?:still|really|way|much|far|a bit|a little))* too short\W+(?:(?:so|and|then|please|maybe|just|can you|could you)\W+)*(?:put|add|stick|attach|append) (?<other>(?:the|my|our|that) [^.,;:!?]+?)(?: right| straight| directly)? (?:behind|after|onto|to) it\b`,
  // "Put the trumpet story at the start of the roof one"
  String.raw`\b${ADDING} (?<one>[^.,;:!?]+?) (?:at|to|on) the (?:very )?(?:start|beginning|front) of (?<other>${ONE})\b`,
  // "Put the ring one onto the end of the roof one"
  String.raw`\b${ADDING} (?<other>[^.,;:!?]+?) (?:onto|to|at|on|in|into) (?:the (?:very )?(?:end|back) of )?(?<one>${ONE})\b`,
  // "Put the ring behind the goat in one video"
  String.raw`\b(?:put|stick|place) (?<other>${NAME}) (?:right |directly )?(?:behind|after) (?<one>${NAME})(?= (?:in(?:to)?|as) one\b)`,
  // "Hang the ring onto the goat, as one clip"
  String.raw`\b${ADDING} (?<other>${NAME}) (?:on)?to (?<one>${NAME})(?=,? (?:in(?:to)?|as) one (?:clip|video|film)\b)`,
  // "The ring clip with the goat behind it", "make the ring one longer by adding the goat"
  String.raw`(?<one>${NAME}) with (?<other>${NAME}) (?:right |directly )?(?:behind|after) it\b`,
  String.raw`\bmake (?<one>${NAME}) longer (?:by adding|with) (?<other>(?:the|my|our) [^.,;:!?]+)`,
  // "Can the ring one get the goat stuck on the end", "the ring gets the goat behind it, in the same video"
  String.raw`(?<one>${NAME}) (?:gets?|have|has) (?<other>${NAME}) (?:(?:stuck|glued|put|added|tacked|attached) )?(?:(?:on|onto|at|to)(?: the)? (?:end|back)(?: of (?:it|them))?|(?:right |directly )?(?:behind|after) (?:it|them))(?:,? in the same (?:clip|video))?\b`,
  // "Clip 3: add the goat at its end"
  String.raw`(?<one>\b(?:clip|number|video) \d)\W+(?:please )?${ADDING} (?<other>${NAME}) (?:(?:on|onto|at|to) (?:the|its) (?:end|back)|(?:behind|after) it)\b`,
  // "Merge the ring one with the oven story"
  String.raw`\b(?:join|merge|combine) (?<one>${NAME}) with (?<other>${NAME})(?=[.,;:!?]|$| (?:in(?:to)?|as|and)\b)`,
].map((words) => new RegExp(words, 'giu'))

/** "In one longer video in addition": longer than each of those, and one more than there are */
const LONGER =
  /\bone long(?:er)? (?:clip|video|film)(?: in addition(?=[,.;!?]|$))?|\bone (?:clip|video|film) in addition(?=[,.;!?]|$)|\ban? longer (?:one|clip|video|film)(?= (?:out )?of\b)/giu

/** "The ring and the goat, each of them only short": no third one */
const EACH_SHORT =
  /,? (?:and )?(?:each|both|all)(?: of (?:them|these|those))?(?: only| just| rather| very| quite)* (?:short|brief|briefly|a few seconds)(?=[.,;!?]|$)/giu

const NO_STORY =
  /\b(?:back|logo|music|song|text|title|captions?|subtitles?|date|watermark|outro|intro)\b/iu

/** "Put the last sentence back in the dog one", "add the logo to clip 3" bring no clip into another. */
const isOfClips = (words: string): boolean =>
  !NO_STORY.test(words) && partedBySentences(words).ofSentences === ''

/** "A little trailer, one clip, 30 seconds" says twice how many there are to be. */
const ONE_COMPILED = new RegExp(
  String.raw`(\ba (?:\p{L}+ )?${COMPILED}\b[^.!?]*?),? (?:in |as |so )?(?:just )?(?:one|a single) (?:clip|video)(?=\s*(?:[,.;!?]|$|(?:about|of|max|around) \d))`,
  'iu',
)

/** "A trailer, one video with the mule and the bells" is one, too. */
const COMPILED_OF = new RegExp(
  String.raw`\ba (?:\p{L}+ )?${COMPILED}, (?:so )?(?:one|a single|just one) (?=(?:clip|video|film) (?:with|of|from)\b)`,
  'iu',
)

/** "15 seconds each, so 45" tells the same twice. */
const SUM =
  /(?<=\b(?:each|per clip|apiece)),? (?:so|that['’]?s|i\.e\.|=) (?:about )?\d+(?: ?(?:s|secs?|seconds?))?(?: (?:in total|total|altogether|all in all))?(?=\W*(?:$|[.,;!?]))/iu

/** A message in the words of somebody who wants several in one video, whatever its own are */
export const asTogether = (line: string): string =>
  WORDINGS.reduce(
    (text, words) =>
      text.replaceAll(words, (all: string, ...found: unknown[]) => {
        const { one, other } = found.at(-1) as Record<string, string>
        return isOfClips(all) ? `put ${one} and ${other} together in one video` : all
      }),
    line.replace(SUM, '').replace(COMPILED_OF, 'one ').replace(ONE_COMPILED, '$1'),
  )
    .replaceAll(LONGER, 'one video')
    .replaceAll(EACH_SHORT, '')
