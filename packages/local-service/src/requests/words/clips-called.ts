const HEAD = '(?:ones?|clips?|videos?|versions?|summary)'
const PLACE = 'first|second|third|fourth|fifth|sixth|seventh|eighth|ninth|tenth|last|new|other'
/** "Tove's" clip, but not "let's" */
const OWNER = String.raw`(?!(?:let|it|that|what|there|here|he|she|who)['’]s)\p{L}[\p{L}-]*['’]s`
const WORD = String.raw`(?!(?:and|or|to|as|for)\b)[\p{L}\d'’-]+`

/** A name ends with the clip behind which it is told what that is about, or a long list could be read in ever more ways. */
const OWN_WORD = String.raw`(?!${HEAD} (?:about|with)\b)${WORD}`

/** "The second", "clip 5" */
export const NUMBERED = String.raw`(?:(?:the )?(?:${PLACE})(?: (?:two|three|four|five|\d+))?(?: ${HEAD})?\b|(?:(?:clips?|videos?|numbers?) |#)\d+\b)`
/** "Both tomato ones" */
const KNOWN = String.raw`(?:(?:(?:all|both)(?: of)?(?: the| my| those| these)?|the|my|that|those|these) (?!(?:of|the|my|those|these) )(?:${OWN_WORD} ){1,5}?|${OWNER} (?:${OWN_WORD} ){0,3}?)${HEAD}\b`
/** Also "my clip about the dog", which ends where the next clip is called: a list has only one way to be read. */
const TOLD = String.raw`${KNOWN}(?: (?:about|with)(?: (?!and ${KNOWN})[\p{L}'’-]+)+?)?`
/** "It", "all three of them" */
export const POINTING = String.raw`(?:(?:both|all)(?: (?:two|three|four|five))? of (?:them|these|those)|(?:it|this|that|them|these|those|both|all)(?: (?:all|both|one|ones|clips?|videos?|two|three|four|five))?)\b`
const BY_TITLE = String.raw`["“„«][^"”»]+["”»]`

/** What joins two clips, or two that each get something of their own */
export const JOINT = String.raw`(?:\s*[,&+]\s*(?:and )?|\s+and )(?:also )?`

const CLIP = String.raw`(?:${NUMBERED}|(?!${NUMBERED}${JOINT})${TOLD}|${POINTING})`

/** Whatever calls clips: one, or several that are listed */
export const CLIPS = String.raw`(?:${CLIP}|${BY_TITLE})(?:${JOINT}(?:${CLIP}|\d+\b))*`

/** "5 and 8", where clips are called by nothing else */
export const NUMBERS = String.raw`\d+\b(?:${JOINT}\d+\b)*`

const ARTICLE = `(?:the|my|our|that|his|her|their|${OWNER})`
/** "The shark", "the wide tomatoes": only somebody who knows the clips can tell whether that is one. */
const THING = String.raw`${ARTICLE} ${WORD}(?: ${WORD}){0,2}`
export const NEAREST_THING = `${THING}?`
/** "The one where the roof fell" */
const ONE_TELLING = String.raw`${ARTICLE} ${HEAD} (?:about|with|where|of|who|that) [\p{L}\d'’ -]+?`
export const NAMED = `(?:${ONE_TELLING}|${THING}|${OWNER})`

/** Tells whether words name clips that are there; what has a title is one, whichever that may be. */
export type IsClip = (words: string, isTitled?: boolean) => boolean

const SURE = new RegExp(`^(?:${CLIPS}|${NUMBERS})$`, 'iu')

/** The words that were found to call clips, if they do */
export function clipsIn(
  { groups }: RegExpExecArray,
  isClip: IsClip,
  isTitled = false,
): string | undefined {
  const clip = groups!.clip
  return clip !== undefined && (SURE.test(clip) || isClip(clip, isTitled)) ? clip : undefined
}
