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
import { ANY, BEHIND, LARGE, nameIn, type Naming, QUOTED } from './name-words.ts'

const OF = String.raw`(?: (?:of|for|on) (?<clip>${CLIPS}|${NUMBERS}|${NAMED}))?`
const NAME = `(?:${QUOTED}|${LARGE})`
/** "The title is too long, it should be …", "change the title from “Sea” to …" */
const BECOMING = String.raw`(?:(?: from ["“'‘].+?["”'’])? to\b|[^.!?;⏎"“„«]{0,30}?\b(?:should|could|can|must) (?:\p{L}+ )?be\b)`
/** "… still the old one? Change it to" */
const CHANGING = String.raw`[^.;⏎"“„«]{0,40}?\b(?:change|set|turn|make) (?:it|that) (?:in)?to\b:?`
/** "… is too long," */
const FAULTY = String.raw` (?:is|sounds?|feels?|['’]s) [^.!?;⏎"“„«,]{3,30}[,.] *(?=some|sm?th|maybe|perhaps|rather|better)`
const LIKE = String.raw`(?:(?:something|sm?th|maybe|perhaps|rather|better) )*(?:like )?`

/** "The roof one that is finished already" */
const WHICH = String.raw`(?: (?:that|which)(?:['’]s| is| was| are| were)(?: \p{L}+){1,4}?)?`

const PATTERNS = [
  // "Rename the first one, it should say …"
  String.raw`\bre(?:title|name) (?<clip>${CLIPS}|${NAMED})\s*[.,;:–-]+ (?:it|that) (?:should|could|must|can) (?:say|read|be)\b:?\s+${NAME}`,
  String.raw`\btitles?\b${OF}(?:${BECOMING}:?|${CHANGING}|${FAULTY}|\s*[:=,–-])\s*${LIKE}${NAME}`,
  // "Give it the title …", but not "I don't like the title …"
  String.raw`(?<=\b(?:with|give|gets?|needs?|have)\b[^.!?;⏎]{0,80}|[:,⏎]\s*)\btitles?${OF}\s+${NAME}`,
  String.raw`${QUOTED} (?:as|for|(?:would|should|could) be|is)(?: (?:a|the|its|their|my|new|better))* titles?\b${OF}`,
  String.raw`(?<clip>${CLIPS}|${NUMBERS})${WHICH}(?: (?:should|could|can|must|has|have|needs?|ought|to|please|rather|better|now|also|just|all|both))* be (?:re)?(?:called|named|titled):?\s+(?:${QUOTED}|${ANY})`,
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
  // "The one about the dog is called Rex" only tells of it.
  String.raw`(?<clip>${CLIPS}|${NAMED})(?:(?: \p{L}+){0,4} is|['’]s) (?:now )?(?:called|named|titled):?\s+${QUOTED}`,
  String.raw`(?<clip>${NAMED})(?: (?:should|could|can|must|has to|needs to|ought to|please|rather|now|also|just))+ be (?:re)?(?:called|named|titled):?\s+${QUOTED}`,
  String.raw`\bnames? (?:of|for) (?<clip>${CLIPS}|${NUMBERS}|${NAMED})(?:${BECOMING}:?|\s*[:=])\s*${NAME}`,
  String.raw`(?<=\b(?:change|set|switch)\b[^.!?;⏎]{0,20})\b(?:name|title) (?:of|for|on) (?<clip>${CLIPS}|${NUMBERS}) to\s+${ANY}`,
].map((words) => new RegExp(words, 'giu'))

const BETWEEN = String.raw`\s*(?:(?!(?:and|but|then|plus)\b)[\p{L}'’]+\s+){0,6}$`
const CLIP = `(?<clip>${CLIPS}|${NUMBERS}|${NAMED})`
const ANOTHER_TITLE = String.raw`(?<like>(?:an?|another|some) (?:(?!(?:and|or|with|that)\b)[\p{L}'’-]+ ){0,3}?titles?|(?:more \p{L}+|\p{L}+er|new|different) titles?)\b`
const WANTED = String.raw`(?:(?:give|get|find|make|write|suggest|need|want(?:ed)?|meant|have|like|i|we|i['’]d|me|us|also|just|only|still|think of|come up with) )*`
/** "…, something with the bees", "… about the bees" */
const HINT = String.raw`(?<hint>,? (?:please )?(?:something|anything|sm?th|maybe|perhaps|one|with|about)\b[^.!?;⏎]*?(?=[.!?;⏎]|$|,? (?:and|but)\b))?`
/** "…, as this one is dull" */
const WHY = String.raw`(?:,? (?:as|because|since|cause|cos)\b[^.!?;⏎]*)?`
/** "Give the first one a better title", and nobody says which */
const OPEN = [
  String.raw`\b${WANTED}${ANOTHER_TITLE} (?:for|on|to) ${CLIP}`,
  String.raw`\b(?:give|get|find|make) ${CLIP} ${ANOTHER_TITLE}`,
  String.raw`${CLIP} (?:\p{L}+ )?(?:needs?|wants?|deserves?|gets?|has|have|with|use) ${ANOTHER_TITLE}`,
  String.raw`\b(?:re(?:title|name)|(?<like>change|shorten) (?:the )?titles? (?:of|for|on)) ${CLIP}${BEHIND}`,
  String.raw`\b(?:(?:i|do|don['’]?t|not|like|hate|the) )*titles? (?:of|for|on) ${CLIP}[^.!?;⏎,]*,? (?:and )?(?<like>(?:find|give|make|try|suggest)(?: me| it)? (?:another|something else|a (?:new|better|different) one)\b)`,
].map(
  (words) => new RegExp(String.raw`${words}${HINT}(?:,? (?:please|pls|thanks)\b)?${WHY}`, 'giu'),
)

/** "The last one: the title should be …" */
const BEFORE = [
  String.raw`(?<clip>${CLIPS}|${NUMBERS})(?:['’]s?)?\s*[:,–-]?${BETWEEN}`,
  String.raw`(?<clip>${NEAREST_THING})(?:['’]s?)?(?:\s*:)?${BETWEEN}`,
].map((words) => new RegExp(words, 'iu'))
/** "Give the old man the title …" and "the old man's title" are said of that one, whoever he is. */
const GIVEN_TO =
  /\bgive (?<clip>(?:the|my|that) [^.!?;,"“]{2,40}?) (?:the|a|this) (?:new )?$|\b(?<owner>(?:the|my|that) [^.!?;,"“]{2,40}?)['’]s? (?:new )?$/i
/** The words of an order before what it names: "and give …" */
const ORDER = /(?<=^|[\s.!?;:,⏎])(?:(?!\b(?:and|but|then|plus)\b)[^.!?;:,⏎])*$/iu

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

function titledIn(found: RegExpExecArray, isClip: IsClip): Naming | undefined {
  const named = nameIn(found)
  if (!named) return undefined
  const { end, ...name } = named
  const { input } = found
  const before = input.slice(0, found.index)
  const own = clipsIn(found, isClip, true)
  const isOfAll = WITH_TITLES.test(before + found[0])
  const near = isOfAll
    ? undefined
    : BEFORE.map((each) => each.exec(before)).find((each) => each && clipsIn(each, isClip))
  const { index } = ORDER.exec(own ? before : before.slice(0, near?.index))!
  const start = isOfAll ? before.toLowerCase().lastIndexOf('with') : index
  const { clip: given, owner } = GIVEN_TO.exec(before)?.groups ?? {}
  const called = near?.groups!.clip ?? given ?? owner
  const clip = own ?? called ?? (isOfAll ? 'them' : 'it')
  return withOwners(input, { start, end, given: [{ clip, ...name }] })
}

/** One of them stands in whatever is looked for below, which takes long. */
const TITLE = /titl|name|call/iu

/** What clips are to be called by what a text says of their titles */
export function titlesSaidIn(text: string, isClip: IsClip): Naming[] {
  if (!TITLE.test(text)) return []
  const foundBy = (patterns: RegExp[]) => patterns.flatMap((each) => [...text.matchAll(each)])
  const ofClips = foundBy(NAMES_OF_CLIPS).filter((found) => clipsIn(found, isClip))
  const open = foundBy(OPEN).flatMap((found): Naming[] => {
    const clip = clipsIn(found, isClip, true)
    const { index: start, 0: words } = found
    const { like = '', hint = '' } = found.groups!
    const given = clip && [{ clip, name: '', like: like + hint }]
    return given ? [{ start, end: start + words.length, given }] : []
  })
  const changed = foundBy([CHANGED]).filter((found) => !isOfLook(found))
  return [
    ...[...foundBy(PATTERNS), ...changed, ...ofClips].flatMap(
      (found) => titledIn(found, isClip) ?? [],
    ),
    ...open,
  ]
}
