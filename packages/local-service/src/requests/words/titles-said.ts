import { wordsWithTagsIn } from '../../english/grammar.ts'
import {
  CLIPS,
  clipsIn,
  type IsClip,
  JOINT,
  NAMED,
  NEAREST_THING,
  NUMBERED,
  NUMBERS,
} from './clips-called.ts'
import { ANY, LARGE, nameIn, type Naming, QUOTED, TITLES } from './name-words.ts'
import { SHAPE } from './shape-words.ts'
import { titlesWantedIn } from './titles-wanted.ts'

const OF = String.raw`(?: (?:of|for|on) (?<clip>${CLIPS}|${NUMBERS}|${NAMED}))?`
const NAME = `(?:${QUOTED}|${LARGE})`
/** "The title is too long, it should be …", "change the title from “Sea” to …" */
const BECOMING = String.raw`(?:(?: from ["“'‘].+?["”'’])? to\b|[^.!?;⏎"“„«]{0,30}?\b(?:should|could|can|must) (?:\p{L}+ )?be\b)`
/** "… still the old one? Change it to" */
const CHANGING = String.raw`[^.;⏎"“„«]{0,40}?\b(?:change|set|turn|make) (?:it|that) (?:in)?to\b:?`
/** "… is too long," */
const FAULTY = String.raw` (?:is|sounds?|feels?|['’]s) [^.!?;⏎"“„«,]{3,30}[,.] *(?=some|sm?th|maybe|perhaps|rather|better|how about|what about)`
/** "A title on the goat one that says …" */
const SAYING = String.raw` (?:that|which) (?:says|reads|goes)\b:?|,? saying\b:?`
const LIKE = String.raw`(?:(?:something|sm?th|maybe|perhaps|rather|better|how about|what about) )*(?:like )?`

/** "The roof one that is finished already" */
const WHICH = String.raw`(?: (?:that|which)(?:['’]s| is| was| are| were)(?: \p{L}+){1,4}?)?`

/** "Should please be called", "may be called" */
const MAY = String.raw`(?: (?:should|could|can|may|might|must|shall|will|would|has|have|needs?|ought|to|like|love|please|rather|better|now|also|just|all|both))`

const PATTERNS = [
  // "… and the sloth, that one called “Missing”"
  String.raw`(?<=[,(]\s*)(?:that|this)(?: one)?(?: is| to be)? (?:called|titled|named):?\s+${QUOTED}`,
  // "Rename the first one, it should say …"
  String.raw`\bre(?:title|name) (?<clip>${CLIPS}|${NAMED})\s*[.,;:–-]+ (?:it|that) (?:should|could|must|can) (?:say|read|be)\b:?\s+${NAME}`,
  String.raw`\b${TITLES}(?: (?:idea|suggestion|text))?\b${OF}(?:${BECOMING}:?| be\b|${CHANGING}|${FAULTY}|${SAYING}|\s*[:=,–-])\s*${LIKE}${NAME}`,
  // "Give it the title …", but not "I don't like the title …"
  String.raw`(?<=\b(?:with|give|gets?|needs?|have)\b[^.!?;⏎]{0,80}|[:,⏎]\s*)\b${TITLES}${OF}\s+${NAME}`,
  String.raw`${QUOTED} (?:as|for|(?:would|should|could) be|is)(?: (?:a|the|its|their|my|new|better))* ${TITLES}\b${OF}`,
  // "Tea for Bertil as title"
  String.raw`(?<=^|[.!?;:,⏎]\s*|\b(?:gets?|give|with|use|take|want|like|love|have|one|clip) )(?<large>(?-i:\p{Lu})[^.!?;:,⏎"“„«]{0,60}?) as (?:(?:a|the|its|their|my|new) )*${TITLES}\b${OF}`,
  // "The old mill is a better title for the second one"
  String.raw`(?<=^|[.!?;:⏎]\s*)(?<large>(?-i:\p{Lu})[^.!?;:⏎"“„«]{0,80}?) (?:(?:would|should|could) be|is|sounds like) (?:an?|the)(?: (?:new|better|nicer|good|great|perfect|right))* ${TITLES} (?:of|for|on) (?<clip>${CLIPS}|${NUMBERS}|${NAMED})`,
  String.raw`(?<clip>${CLIPS}|${NUMBERS})${WHICH}${MAY}* be (?:re)?(?:called|named|titled):?\s+(?:${QUOTED}|${ANY})`,
  String.raw`(?<clip>${NUMBERED}|${NUMBERS})(?: is|['’]s) (?:now )?(?:called|named|titled):?\s+(?:${QUOTED}|${ANY})`,
].map((words) => new RegExp(words, 'giu'))

/** "Change the title to canal life" */
const CHANGED = new RegExp(
  String.raw`(?<=\b(?:change|set|switch)\b[^.!?;⏎]{0,20})\btitles? to\s+${ANY}`,
  'giu',
)
/** But not "to yellow", "to a bigger one" */
function isOfLook({ groups }: RegExpExecArray): boolean {
  const words = wordsWithTagsIn(groups!.any!)
  return words.some(({ is }) => is('Comparative')) || words.every(({ is }) => is('Adjective'))
}

/** "Change the name of the roof one to …", but not that of a village: many things have names. */
const NAMES_OF_CLIPS = [
  // "The dog one is called Rex now"
  String.raw`(?<clip>${CLIPS}|${NAMED}) is (?:called|named|titled) (?<large>(?-i:\p{Lu})[^.!?;,⏎"“„«]{0,60}?) now\b`,
  String.raw`(?<clip>${CLIPS}|${NAMED}) is now (?:called|named|titled) ${LARGE}`,
  // "Odile = “The eyebrow”"
  String.raw`(?<clip>${CLIPS}|${NUMBERS}|${NAMED}|[\p{L}\d'’-]+(?: [\p{L}\d'’-]+){0,2}?)\s*=\s*${QUOTED}`,
  // "The one about the dog is called Rex" only tells of it.
  String.raw`(?<clip>${CLIPS}|${NAMED})(?:(?: \p{L}+){0,4} is|['’]s) (?:now )?(?:called|named|titled):?\s+${QUOTED}`,
  String.raw`(?<clip>${NAMED})${MAY}+ be (?:re)?(?:called|named|titled):?\s+(?:${QUOTED}|${LARGE}(?<!, not .*))`,
  String.raw`(?<clip>${CLIPS}|${NAMED})(?: (?:should|could|can|must|has to))? (?:gets?|have|needs?) (?:the|a) (?:new )?name\s+${NAME}`,
  String.raw`\bgive (?<clip>${CLIPS}|${NAMED}) (?:the|a) (?:new )?name\s+${NAME}`,
  String.raw`\bnames? (?:of|for) (?<clip>${CLIPS}|${NUMBERS}|${NAMED})(?:${BECOMING}:?|\s*[:=])\s*${NAME}`,
  String.raw`(?<=\b(?:change|set|switch)\b[^.!?;⏎]{0,20})\b(?:name|title) (?:of|for|on) (?<clip>${CLIPS}|${NUMBERS}) to\s+${ANY}`,
].map((words) => new RegExp(words, 'giu'))

/** "One more about the flood, called “Wet notes”", but not "the last one, called “Sea”" */
const CALLED_NEW = new RegExp(
  String.raw`(?<=(?:^|[.!?;⏎]\s*|\band )(?:(?!\b(?:the|that|this|my) (?:\p{L}+ )?(?:one|clip|video)\b)[^.!?;⏎]){3,90}),? (?:called|titled|named):?\s+${QUOTED}`,
  'giu',
)

const BETWEEN = String.raw`\s*(?:(?!(?:and|but|then|plus)\b)[\p{L}'’]+\s+){0,6}$`
/** "The last one: the title should be …" */
const BEFORE = [
  String.raw`(?<clip>${CLIPS}|${NUMBERS})(?:['’]s?)?\s*[:,–-]?${BETWEEN}`,
  String.raw`(?<clip>${NEAREST_THING})(?:['’]s?)?(?:\s*:)?${BETWEEN}`,
].map((words) => new RegExp(words, 'iu'))
/** "Give the old man the title …" and "the old man's title" are said of that one, whoever he is. */
const GIVEN_TO =
  /\bgive (?<clip>(?:the|my|that) [^.!?;,"“]{2,40}?) (?:the|a|this) (?:new )?$|\b(?<owner>(?:the|my|that) [^.!?;,"“]{2,40}?)['’]s? (?:new )?$/i
/** "Swindle title: …", "bike one: title …" */
const OF_BARE = /(?<=^|[.,;!?⏎]\s*)(?<bare>[\p{L}\d'’-]+(?: (?:one|clip|video))?):?\s+$/iu
/** The words of an order before what it names: "and give …" */
const ORDER = /(?<=^|[\s.!?;:,⏎])(?:(?!\b(?:and|but|then|plus)\b)[^.!?;:,⏎])*$/iu

/** "One video of", "a trailer with" */
const BRINGING =
  /\b(?:one|an?|another|single)\b[^,]*?(?:\b(?:video|vid|clip|film|reel|trailer|teaser|compilation)\b[^,]*)?\b(?:of|with|from|out of)\s/i

/** "Make the last one wide", "the second one also in square" */
const ORDERING = new RegExp(
  String.raw`\b(?:${SHAPE}|shorter|longer|first|last(?! one))\b.*\bwith\b`,
  'i',
)

/** The sentence so far */
const NEAR = /[^.!?;⏎]*$/

/** "Three clips with the titles “Salt” and “Sea”" */
const WITH_TITLES = /\bwith (?:the |these )?titles:? ["“'‘][^"“]*["”'’]$/i

const FOR = String.raw`\s+(?:for|on) (?<clip>${CLIPS}|${NUMBERS})`
const OWNER = new RegExp(FOR, 'iuy')
const ANOTHER = new RegExp(JOINT + QUOTED + FOR, 'iuy')

/** "… “Salt” for the first, and “Pepper” for the second" */
function withOwners(text: string, naming: Naming): Naming {
  OWNER.lastIndex = naming.end
  const owner = OWNER.exec(text)
  if (!owner) return naming
  const given = naming.given.map((each) => ({ ...each, clip: owner.groups!.clip! }))
  let end = OWNER.lastIndex
  for (;;) {
    ANOTHER.lastIndex = end
    const next = ANOTHER.exec(text)
    if (!next) return { ...naming, end, given }
    given.push({ clip: next.groups!.clip!, name: nameIn(next)!.name })
    end = ANOTHER.lastIndex
  }
}

/** Where the words begin that only give a title: "and give it the title …", but of "make it wide with the title …" the last ones */
function startOf(before: string, clause: string): number {
  const [words] = /(?:\b(?:with|and|under|the|a)\b\s*)*$/i.exec(before)!
  const isMore = BRINGING.test(clause) || ORDERING.test(clause)
  return before.length - (isMore ? words : clause).length
}

function titledIn(found: RegExpExecArray, isClip: IsClip): Naming | undefined {
  const named = nameIn(found)
  if (!named) return undefined
  const { end, ...name } = named
  const before = found.input.slice(0, found.index)
  const own = clipsIn(found, isClip, true)
  if (WITH_TITLES.test(before + found[0])) {
    const start = before.toLowerCase().lastIndexOf('with')
    return withOwners(found.input, { start, end, given: [{ clip: own ?? 'them', ...name }] })
  }
  const near = BEFORE.map((each) => each.exec(before)).find((each) => each && clipsIn(each, isClip))
  const { index } = ORDER.exec(own ? before : before.slice(0, near?.index))!
  const start = startOf(before, before.slice(index))
  // "One video of both, title: …" orders what gets it.
  if (!own && near && BRINGING.test(before.slice(index, near.index)))
    return { start, end, given: [{ clip: 'the new one', ...name, isNew: true }] }
  const { index: at, groups: { bare = '' } = {} } = OF_BARE.exec(before) ?? {}
  if (!own && at !== undefined && isClip(bare))
    return withOwners(found.input, { start: at, end, given: [{ clip: bare, ...name }] })
  const { clip: given, owner } = GIVEN_TO.exec(before)?.groups ?? {}
  const clip = own ?? near?.groups!.clip ?? given ?? owner ?? 'it'
  const said = clip === 'it' ? NEAR.exec(before)![0] : undefined
  return withOwners(found.input, { start, end, given: [{ clip, ...name, near: said }] })
}

/** One of them stands in whatever is looked for below, which takes long. */
const TITLE = /titl|headline|name|call|=/iu

/** What clips are to be called by what a text says of their titles */
export function titlesSaidIn(text: string, isClip: IsClip): Naming[] {
  if (!TITLE.test(text)) return []
  const foundBy = (patterns: RegExp[]) => patterns.flatMap((each) => [...text.matchAll(each)])
  const ofClips = foundBy(NAMES_OF_CLIPS).filter((found) => clipsIn(found, isClip))
  const ofNew = foundBy([CALLED_NEW]).map((found): Naming => {
    const { name, end } = nameIn(found)!
    return { start: found.index, end, given: [{ clip: 'the new one', name, isNew: true }] }
  })
  const changed = foundBy([CHANGED]).filter((found) => !isOfLook(found))
  return [
    ...[...foundBy(PATTERNS), ...changed, ...ofClips].flatMap(
      (found) => titledIn(found, isClip) ?? [],
    ),
    ...ofNew,
    ...titlesWantedIn(text, isClip),
  ]
}
