import { firstOrderOf, wantsOfMany } from '../../../requests/index.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import { COMPILED } from './compilations.ts'

const CLIP = '(?:clip|video|film|reel|short|one)'
const NUMBER = String.raw`(?:an?|one|two|three|four|five|another|\d+)`
const ASKING =
  "(?:(?:also|then|maybe|please|now|i|we|i['’]d|would|like|want|need|make|give|get|do|me|us) )*"

/** "And a clip of the dog", "two clips, …", "one about the storm": an order that needs none before it */
const OWN = new RegExp(
  String.raw`^${ASKING}(?:(?:${NUMBER}|the|my) (?:[\p{L}\d-]+ ){0,3}?${COMPILED}\b|${NUMBER} (?:[\p{L}\d-]+ ){0,3}?${CLIP}s?\b|(?:the|my) ${NUMBER} (?:best|strongest|\p{L}+iest|most \p{L}+) ${CLIP}s\b|${NUMBER} (?:single|separate|other|more|extra|normal|new) (?:stories|moments|ones)\b|(?:one|another|two|three) (?:more )?(?:about|of|with|on|where|from)\b|(?:(?:the|clip|number) )?(?:first|second|third|fourth|fifth|last|\d)(?: one| clip)?:)`,
  'iu',
)
const LINKING =
  /^\W*(?:(?:and|also|plus|oh|ok|now|besides(?: that)?|in addition|apart from that)\W+)*/i
/** "And one more clip about the dog" */
export const wantsOwnClip = (text: string): boolean =>
  OWN.test(text.replace(LINKING, '')) || ALONE.test(text)

/** "The wedding on its own", but not "on its own" alone */
const ALONE =
  /^(?!\W*(?:on|of|by|as|separate(?:ly)?)\b)[^.!?,;]*\b(?:(?:on|of) (?:its|their|his|her) own|separate(?:ly)?|by itself|as (?:an? )?(?:extra|single|separate|own|normal)\b)/i
const ONE = String.raw`(?:one|1|a single|the same) (?:[\p{L}\d-]+ ){0,2}?(?:clip|video|film|reel|short)`
const DONE = '(?:put|strung|stitched|glued|stuck|joined|cut|edited|spliced|mixed)'
/** "The dog and the bottle in one clip", "all put together", but not "put together a clip" and "4 clips all together" */
const TOGETHER = new RegExp(
  String.raw`\b(?:(?:all |both )?${DONE} )?together\b(?! (?:an?|one|some|the|my|\d+)\b)|\b(?:all |both )?(?:in|into|as) (?:just )?(?:${ONE}\b(?! each)|one\b(?! (?!please|pls)[\p{L}]))|\b(?:mix|combin|join|merg|stitch|splic|glu)(?:e|ing)?\b|\b(?:extend|expand)\b[^.!?]* with\b|\bmade (?:up )?of\b|\bin a row\b|\b(?:clip|video|film|reel|short) (?:made )?out of\b`,
  'iu',
)
const SEVERAL_CLIPS =
  /\b(?:two|three|four|five|six|\d+) (?:[\p{L}-]+ ){0,2}?(?:clips|videos|shorts|reels)\b/iu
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

/** "Her best tips (locks, money)", "a longer one: goat, snow, lost things" */
const LIST = /\((?<inside>[^()]+(?:,|\band\b)[^()]+)\)|:\s*(?<behind>[^.!?:]+,[^.!?:]+)/i
/** What a list may end with, which is no story */
const LOOK =
  /\d|\b(?:sec|seconds|min|minutes?|youtube|tiktok|insta\w*|please|pls|first|last|after|order|total|max|long|upright|wide|square)\b/i

/** The stories that such an order names, in their order */
export function storyNamesIn(text: string): StoryName[] {
  const { inside, behind } = LIST.exec(text)?.groups ?? {}
  const list = inside ?? behind
  const listed = list ? partsOf({ text: list, start: text.indexOf(list) }) : []
  const stories = listed.filter((each) => isTelling(each) && !LOOK.test(each.text))
  if (stories.length > 1) return stories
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
  String.raw`\b(?:an?|one|1|a single) (?:[\p{L}\d-]+ ){0,3}?(?:(?:clip|video|film|reel|short)\b(?! (?:each|per)\b)|one:)`,
  'iu',
)

/** Only what says one of these is read for it: that takes its time. */
const MAY_BE_SUMMARY = new RegExp(
  String.raw`\b(?:${COMPILED}|summ\w+|best|strongest|highlights?|stories|moments|bits|parts|scenes|\p{L}+est)\b`,
  'iu',
)
const LISTING = /[,&+]|\band\b/i

/** Whether a text wants several stories in one clip: three that it lists are no single one */
export function wantsStoriesTogether(text: string): boolean {
  if (SEVERAL_CLIPS.test(text)) return false
  if (TOGETHER.test(text) || wantsOfMany(text)) return true
  const isList = SINGLE.test(text) && LISTING.test(text)
  if (!isList && !MAY_BE_SUMMARY.test(text)) return false
  return firstOrderOf(text).form === 'summary' || (isList && storyNamesIn(text).length > 2)
}
