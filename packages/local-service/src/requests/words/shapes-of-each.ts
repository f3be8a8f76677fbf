import type { Aspect } from '@kavrix/service-records'

import { shapeIn } from './looks.ts'
import { PLACE_WANTED, shapeOfUse, shapesOfBothPlaces } from './places.ts'
import { SHAPE } from './shape-words.ts'

const ALL_SHAPES: Aspect[] = ['9:16', '16:9', '1:1']
const USUAL: Aspect[] = ['9:16', '16:9']

const FORMS = '(?:formats?|shapes?|versions?|sizes?|orientations?|(?:aspect )?ratios?)'
/** "In every format you've got", but not "all the same shape" */
const ALL = new RegExp(
  String.raw`\b(?:(?:all|every|each)(?: of)?(?: the)?(?: possible| available)?(?: three| 3)?|three|3) ${FORMS}\b`,
  'i',
)
/**
 * "Both formats", "both ways", "in both", but not "both versions of the goat", "not both versions", "cut that line in both
 * versions" and "leave her out in both"
 */
const BOTH = new RegExp(
  String.raw`(?<!\b(?:not|need|needs|without|for|of) |\b(?:lines?|sentences?|bits?|parts?|words?)\b[^.;:!?]*)\b(?:both|(?:same|in) (?:two|2)) (?:${FORMS}|ways|kinds)\b(?! of\b)|(?<!\b(?:be|is|are) |\b(?:out|off|without|cut|drop|lose|remove)\b[^.,;:!?]*)\bin both(?=\W*$|[.,;:!?]| (?:again|please|pls|too|as well|like|and)\b)`,
  'i',
)
/** "Everything in the other format, too" */
const OTHER = new RegExp(
  String.raw`\b(?:also|too|as well)\b[^.!?;]*\bother ${FORMS}\b|\bother ${FORMS} (?:too|as well|also)\b`,
  'i',
)
/** "Same deal", "the same with the goat", "like the others" */
const ALIKE =
  /\bsame (?:deal|again|thing|way|procedure|as (?:the|these|those|before|with)|(?:formats?|shapes?|with|w|for|of)\b)|\blike (?:the (?:others?|rest)|these|those|before)\b/i

const SAID = new RegExp(
  String.raw`(?<![\p{L}\d:-])(?:${SHAPE}(?:s|ly)?|${PLACE_WANTED})(?![\p{L}\d])`,
  'giu',
)

const ONE = String.raw`(?:one|1x?|once|an?|for)`
/** "Upright for my sister" */
const PURPOSE = String.raw`(?: (?:ones?|clips?|versions?|format|shape))?(?:,? (?:for|on|at|in) [^,.;:!?]{1,30}?)?`
const AND = String.raw`(?:,? (?:and|n|plus|as well as) | ?[&+/] ?|,? (?=(?:once|again)\b))`
const AGAIN = String.raw`(?:(?:then|also|again|once|more|another|(?:the )?same|thing|clip|ones?|it|an?|1x?|a second time|in|as|too|version|as well|both|for) )*`
const ANY_SHAPE = new RegExp(String.raw`\b${SHAPE}`, 'i')
/** What stands between two shapes that the same clip is to have */
const JOINED = new RegExp(`^${PURPOSE}[.,;]?${AND}${AGAIN}$`, 'iu')
/** "One tall, one wide" */
const LISTED = new RegExp(`^${PURPOSE}[.,;:]? ${ONE} ${AGAIN}$`, 'iu')
const FIRST_LISTED = new RegExp(
  String.raw`\b${ONE} (?:clip |version )?(?:in |as |for )?(?:an? )?$`,
  'iu',
)
/** "Make the first one wide, and a square version of the last one" */
const OF_OTHER =
  /^ (?:ones?|clips?|versions?|cop(?:y|ies)) (?:of|about|with)\b(?! (?:it|that|this|them|the same)\b)/i
/** "Two wide and one square" are three clips, but not "all three wide and square". */
const COUNTED =
  /(?<!\b(?:the|all|these|those) )\b(?:two|three|four|five|[2-9]|between)(?: of them)? $/i
/** "2 more. One wide, one square" are these two. */
const COUNT_LISTED = String.raw`(?<!\b(?:first|last|these|those|same|the|all) )\b(?:COUNT) (?:more|others?|new|further|clips?|videos?|reels?|shorts|stories)\b[^\p{L}\d]*(?:[\p{L}\d]+\W+){0,5}(?:an?|one) (?:in |as |for )?$`
const COUNTS_LISTED = ['2|two', '3|three'].map(
  (count) => new RegExp(COUNT_LISTED.replace('COUNT', count), 'iu'),
)
/** "The wide one" */
const NAMED = /\b(?:both|all|the|make|these|those) $/i

/** "So no wide" */
const REFUSING = /\b(?:no|without)(?: an?| the)? $/i

type ShapeSaid = { aspect: Aspect; words: string; start: number; end: number }

/** The shapes that a text names; "upright for TikTok" is one, whatever else is shown there. */
export const shapesSaidIn = (text: string): ShapeSaid[] =>
  [...text.matchAll(SAID)].reduce<ShapeSaid[]>((all, { 0: words, index: start }) => {
    const [last, own] = [all.at(-1), shapeIn(words)]
    const aspect = own ?? shapeOfUse(words)
    const end = start + words.length
    if (REFUSING.test(text.slice(0, start))) return all
    const isOfLast =
      last !== undefined && !ANY_SHAPE.test(words) && text.slice(last.end, start) === ' '
    if (isOfLast) return [...all.slice(0, -1), { ...last, words: text.slice(last.start, end), end }]
    return aspect ? [...all, { aspect, words, start, end }] : all
  }, [])

/** Whether a text speaks of several shapes, and wants no clip in more than one of them: "the goat tall, the organ wide" */
export const namesShapesApart = (text: string): boolean =>
  new Set(shapesSaidIn(text).map(({ aspect }) => aspect)).size > 1 &&
  shapesOfEachIn(text).length === 0

/** "Upright and wide", "once for Reels and once for YouTube", "tall for me, wide for my dad" */
const joinsIn = (text: string): [ShapeSaid, ShapeSaid][] =>
  shapesSaidIn(text).flatMap((each, at, all) => {
    const before = all[at - 1]
    if (!before || before.aspect === each.aspect) return []
    const first = text.slice(0, before.start)
    const between = text.slice(before.end, each.start)
    const isList =
      (FIRST_LISTED.test(first) || /^(?:for|4) /i.test(before.words)) && !NAMED.test(first)
    const isOfOther = OF_OTHER.test(text.slice(each.end))
    const isOfCount = COUNTS_LISTED[all.length - 2]?.test(text.slice(0, all[0]!.start)) ?? false
    const isJoined = !isOfCount && (JOINED.test(between) || (isList && LISTED.test(between)))
    return isJoined && !isOfOther && !COUNTED.test(first) ? [[before, each]] : []
  })

export type ShapesTogether = Omit<ShapeSaid, 'aspect'> & { aspects: Aspect[] }

/** All shapes that a text names, those together in which it wants the same clip: "the goat upright and wide, the organ in both" */
export function shapesTogetherIn(text: string): ShapesTogether[] {
  const joins = joinsIn(text)
  const said = shapesSaidIn(text).reduce<ShapesTogether[]>((all, { aspect, ...each }) => {
    const last = all.at(-1)
    const isNext = joins.some(([, next]) => next.start === each.start)
    return last && isNext
      ? [...all.slice(0, -1), { ...last, end: each.end, aspects: [...last.aspects, aspect] }]
      : [...all, { ...each, aspects: [aspect] }]
  }, [])
  const counted = [ALL, BOTH].flatMap((words) =>
    [...text.matchAll(new RegExp(words, 'gi'))].map(({ 0: found, index: start }) => {
      const aspects = words === ALL ? ALL_SHAPES : USUAL
      return { aspects, words: found, start, end: start + found.length }
    }),
  )
  return [...said, ...counted].toSorted((one, other) => one.start - other.start)
}

const LEFT =
  /^(?:[^\p{L}\d]|\b(?:and|n|plus|again|also|once|one|more|for|in|as|an?|it|both|versions?|please|pls|too|1x?)\b)*$/iu

/** "Again one for phones and one for the telly": a text that says nothing but in which shapes a clip is to come */
export const isOnlyOfShapes = (text: string): boolean =>
  joinsIn(text).length > 0 && LEFT.test(text.replaceAll(SAID, ' '))

/** Whether a text goes on at a place with a further shape of the same clip */
export const isWithinShapes = (text: string, at: number): boolean =>
  joinsIn(text).some(([before, next]) => before.end <= at && at <= next.start)

/** "Same for the goat" is as it was done last, and "same as the others" as most are. */
const LIKE_OTHERS = /\b(?:same as|like) (?:the|these|those|before|with)\b/i

/** The shapes of those clips that come in several, and whether most of them do, or did when clips were made last */
type There = { shapes: Aspect[]; isUsual: boolean; isLatest?: boolean }

/** "Also in square, both without the last sentence": the usual one, and that which it names */
function bothIn(text: string): Aspect[] {
  const [named, other] = new Set(shapesSaidIn(text).map(({ aspect }) => aspect))
  return named === '1:1' && !other ? ['9:16', named] : USUAL
}

/**
 * The shapes in which a text wants the same clip, where it wants several: "both formats" are those in which others are
 * there, and so is "same as the others".
 */
export function shapesOfEachIn(
  text: string,
  { shapes, isUsual, isLatest = true }: There = { shapes: [], isUsual: false },
): Aspect[] {
  const joined = joinsIn(text).flatMap((each) => each.map(({ aspect }) => aspect))
  if (joined.length > 0) return [...new Set(joined)]
  const ofPlaces = shapesOfBothPlaces(text)
  if (ofPlaces.length > 0) return ofPlaces
  if (ALL.test(text)) return ALL_SHAPES
  if (BOTH.test(text) || OTHER.test(text)) return shapes.length === 2 ? shapes : bothIn(text)
  const isAlike = isUsual && ALIKE.test(text) && (isLatest || LIKE_OTHERS.test(text))
  return isAlike && shapesSaidIn(text).length === 0 ? shapes : []
}
