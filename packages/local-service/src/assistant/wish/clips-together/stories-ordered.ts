import { firstOrderOf, wantsOfMany } from '../../../requests/index.ts'
import { GOING } from '../message/planned-clips.ts'
import { tellingIn } from '../named-clips/telling-words.ts'

const CLIP = '(?:clip|video|film|reel|short|one)'
const COMPILED = String.raw`(?:best[- ]ofs?|summary|recap|compilation|montage|supercut|mash-?up|highlights? ${CLIP})`
const NUMBER = String.raw`(?:an?|one|two|three|four|five|another|\d+)`
const ASKING =
  "(?:(?:also|then|maybe|please|now|i|we|i['’]d|would|like|want|need|make|give|get|do|me|us) )*"

/** "And a clip of the dog", "two clips, …", "one about the storm": an order that needs none before it */
const OWN = new RegExp(
  String.raw`^${ASKING}(?:(?:${NUMBER}|the|my) (?:[\p{L}\d-]+ ){0,3}?${COMPILED}\b|${NUMBER} (?:[\p{L}\d-]+ ){0,3}?${CLIP}s?\b|(?:one|another|two|three) (?:more )?(?:about|of|with|on|where|from)\b)`,
  'iu',
)
/** "The wedding on its own" */
const ALONE =
  /^[^.!?,;]*\b(?:on (?:its|their) own|separate(?:ly)?|by itself|as (?:an? )?(?:extra|single|separate|own|normal)\b)/i
const LINK = /[.!?;:]+\s+(?:(?:and|plus|also) )?|(?:,\s*|\s+)(?:and|plus|also|as well as|&|\+)\s+/gi

const ONE = String.raw`(?:one|1|a single|the same) (?:[\p{L}\d-]+ ){0,2}?(?:clip|video|film|reel|short)`
const DONE = '(?:put|strung|stitched|glued|stuck|joined|cut|edited|spliced|mixed)'
/** "The dog and the bottle in one clip", "all put together", but not "put together a clip" and "4 clips all together" */
const TOGETHER = new RegExp(
  String.raw`\b(?:(?:all |both )?${DONE} )?together\b(?! (?:an?|one|some|the|my|\d+)\b)|\b(?:all |both )?(?:in|into|as) (?:just )?(?:${ONE}\b(?! each)|one$)|\b(?:mixing|combining|joining|merging|made (?:up )?of)\b|\b(?:clip|video|film|reel|short) (?:made )?out of\b`,
  'iu',
)
const SEVERAL_CLIPS =
  /\b(?:two|three|four|five|six|\d+) (?:[\p{L}-]+ ){0,2}?(?:clips|videos|shorts|reels)\b/iu
/** What closes an order: what comes next is another one */
const CLOSED = new RegExp(
  String.raw`(?:${TOGETHER.source}|\d+ ?(?:s|secs?|seconds?|mins?|minutes?)|a minute)(?:,? (?:please|pls))?\W*$`,
  'iu',
)
const ORDERING =
  /^(?:[^.!?]*\b(?:first|last|it|them)\b|(?:start|begin|end|finish|make|keep|leave)\w*\b)/i

/** "Drop the ring one, and…": whoever says what becomes of clips that are there has ordered nothing else yet */
const OF_THOSE = /\b(?:keep|leave)\b/i

function isNext(before: string, link: string, next: string): boolean {
  if (OWN.test(next) || ALONE.test(next)) return true
  if ((GOING.test(before) || OF_THOSE.test(before)) && !TOGETHER.test(before)) return true
  const isJoined = /[.!?;]|\b(?:and|plus|also)\b/i.test(link)
  return (
    isJoined && CLOSED.test(before) && !ORDERING.test(next) && firstOrderOf(next).about.length > 0
  )
}

/** The orders of a message of which each could stand alone */
export function ordersApartIn(text: string): string[] {
  const pieces: string[] = []
  let start = 0
  for (const { 0: link, index } of text.matchAll(LINK)) {
    const before = text.slice(start, index)
    if (!before.trim() || !isNext(before, link, text.slice(index + link.length))) continue
    pieces.push(before.trim())
    start = index + link.length
  }
  return [...pieces, text.slice(start).trim()]
}

/** Some words of a text that name a story, and where they stand */
export type StoryName = { text: string; start: number }

const isTelling = ({ text }: StoryName): boolean => tellingIn(text).length > 0

const BETWEEN = /\s*(?:[(),:;&+/]|\b(?:and|plus|with)\b)\s*/gi
const partsOf = ({ text, start }: StoryName): StoryName[] => {
  const links = [...text.matchAll(BETWEEN)]
  const starts = [0, ...links.map(({ 0: link, index }) => index + link.length)]
  return starts.map((from, at) => ({
    text: text.slice(from, links[at]?.index),
    start: start + from,
  }))
}

const AROUND = new RegExp(
  String.raw`${TOGETHER.source}|\b(?:in)?to (?:the|that|it)\b.*$|\b${DONE}\b\s*$`,
  'iu',
)
/** "Her best tips (locks, money)", "three things: …": what comes next tells which */
const TOLD_NEXT = /^\W*[(:]/

const LIST = /\((?<list>[^()]+(?:,|\band\b)[^()]+)\)/i

/** The stories that such an order names, in their order */
export function storyNamesIn(text: string): StoryName[] {
  const { list } = LIST.exec(text)?.groups ?? {}
  if (list) return partsOf({ text: list, start: text.indexOf(list) }).filter(isTelling)
  const { passages, text: said } = firstOrderOf(text).said
  const wanted = passages.filter(({ mark }) => mark === 'wanted')
  const names = wanted.flatMap((each, at): StoryName[] => {
    const isTheme =
      at < wanted.length - 1 && TOLD_NEXT.test(said.slice(each.start + each.text.length))
    return isTheme ? [] : partsOf({ ...each, text: each.text.replace(AROUND, '') })
  })
  return names.filter(isTelling)
}

const SINGLE = new RegExp(
  String.raw`\b(?:an?|one|1|a single) (?:[\p{L}\d-]+ ){0,3}?(?:clip|video|film|reel|short)\b(?! (?:each|per)\b)`,
  'iu',
)

/** Whether a text wants several stories in one clip: three that it lists are no single one */
export const wantsStoriesTogether = (text: string): boolean =>
  !SEVERAL_CLIPS.test(text) &&
  (TOGETHER.test(text) ||
    wantsOfMany(text) ||
    firstOrderOf(text).form === 'summary' ||
    (SINGLE.test(text) && storyNamesIn(text).length > 2))

const TARGET = String.raw`(?:it|there|th(?:at|is)(?: (?:one|clip|video))?|(?:the|that|this|my) (?:[\p{L}\d'’-]+ ){0,4}?(?:one|clip|video|${COMPILED}))`
const PLACE = '(?:start|beginning|front|end|back)'
const INTO = new RegExp(
  String.raw`\b(?:add|put|stick|tack|include|throw|squeeze|attach|append|also)\b (?<list>[^.!?]+?) (?:(?:in|at|on|to|onto) the (?:very )?(?<place>${PLACE}) of|(?:on|in)?to|in) (?<target>${TARGET})(?!['’\p{L}])`,
  'iu',
)

/** Stories that are to come into a clip which there is already, or planned */
export type Into = { names: StoryName[]; target: string; before: string; isFirst: boolean }

/** "And the bottle, too" */
const ALSO =
  /^\W*(?:and|also|plus|oh and)\b(?<list>[^.!?]+?)(?:,? (?:too|as well|please|pls))*\W*$/i
const APART = /\b(?:clips?|ones?|videos?|own|separate\w*|alone|make|more|another)\b/i

/** What a message adds to the only clip of which it may speak */
export function storiesAlsoIn(text: string): StoryName[] {
  const { list = '' } = (!APART.test(text) && ALSO.exec(text)?.groups) || {}
  return partsOf({ text: list, start: text.indexOf(list) }).filter(isTelling)
}

/** "Add the locks bit and the money bit to the october clip" */
export function storiesAddedIn(text: string): Into | undefined {
  const found = INTO.exec(text)
  if (!found) return undefined
  const { list = '', place = '', target = '' } = found.groups!
  const start = found.index + found[0].indexOf(list)
  return {
    names: partsOf({ text: list, start }).filter(isTelling),
    target,
    before: text.slice(0, found.index),
    isFirst: /start|beginning|front/i.test(place),
  }
}
