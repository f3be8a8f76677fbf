import { CLIPS, clipsIn, type IsClip, NAMED, NUMBERS } from './clips-called.ts'
import { BEHIND, type Naming, TITLES } from './name-words.ts'

const CLIP = `(?<clip>${CLIPS}|${NUMBERS}|${NAMED})`
const OF = `(?:of|for|on) ${CLIP}`
/** "A better title", but not "Salt is a better title" */
const ANOTHER = String.raw`(?<!\b(?:is|be|as|was|like) )(?<like>(?:(?:not )?(?:so|that|too|as|quite) \p{L}+ )?(?:an?|another|some) (?:(?!(?:and|or|with|that)\b)[\p{L}'’-]+ ){0,3}?${TITLES}|(?:more \p{L}+|\p{L}+er|new|different) ${TITLES})\b`
const WANTED = String.raw`(?:(?:is there|do you have|give|get|find|make|write|suggest|need|want(?:ed)?|meant|have|like|i|we|i['’]d|me|us|also|just|only|still|think of|come up with) )*`
const COUNT = String.raw`(?:\d+|two|three|four|five|six) words?`
/** "A bit long-winded", "3 words max" */
const SHORTER = String.raw`(?:(?:too|a (?:bit|little)|rather|quite|very|so|way|far|much) )*(?:long(?:-winded|ish)?|wordy|short(?:er)?)\b|(?:(?:max(?:imum)?\.?|at most|up to|(?:no|not) more than|under|with|of) )*${COUNT}(?: (?:max(?:imum)?|at most|each|or (?:less|fewer))\b)*`
const ARE = String.raw`(?:[ :,]+(?:all|both|should|could|can|must|may|be|are|is|get|sounds?|feels?|to|please|just|still)\b)*[ :,]+`
/** But not "the titles are fine, but the clips are too long, can they be shorter?" */
const OF_TITLES = String.raw`(?:(?!\b(?:clips?|videos?|stor(?:y|ies))\b)[^.!?;⏎])`
const FORMER = '(?:old|original|former|previous)'

/** "Give the first one a better title", and nobody says which */
const PATTERNS = [
  String.raw`\b${WANTED}${ANOTHER} ${OF}`,
  String.raw`\b(?:for|on) ${CLIP},? ${WANTED}${ANOTHER}`,
  String.raw`\b(?:give|get|find|make) ${CLIP} ${ANOTHER}`,
  String.raw`${CLIP} (?:\p{L}+ )?(?:needs?|wants?|deserves?|gets?|has|have|with|use) ${ANOTHER}`,
  String.raw`\b(?:re(?:title|name)|(?<like>change|shorten) (?:the )?${TITLES} (?:of|for|on)) ${CLIP}${BEHIND}`,
  String.raw`\b(?:(?:i|do|don['’]?t|not|like|hate|the) )*${TITLES} ${OF}[^.!?;⏎,]*,? (?:and )?(?<like>(?:find|give|make|try|suggest)(?: me| it)? (?:another|something else|a (?:new|better|different) one)\b)`,
  // "The titles are dull, can you think of something funnier?"
  String.raw`\b(?:all )?(?:the|my|these) titles\b[^.!?;⏎]*[,.!?;] *(?:please )?(?:(?:can|could) you )?(?:please )?(?<like>(?:come up with|find|think of|make|suggest|try|give them) (?:something|others|other ones|(?:better|new|different|other) ones)\b[^.!?;⏎]*)\?*`,
  // "The titles don't fit on the phone, can they be shorter?"
  String.raw`\b(?:all )?(?:the|my|these|its|their) ${TITLES}(?: ${OF})?\b${OF_TITLES}*[,.!?;] *(?:please )?(?:(?:can|could|should) (?:you )?)?(?:make |please )*(?:they|these|them|it|those) (?:be )?(?<like>${SHORTER})\?*`,
  String.raw`\b(?:all )?(?:the|my|these|its|their) ${TITLES}(?: ${OF})?\b${OF_TITLES}*[,.!?;] *(?:please )?(?:(?:can|could) you )?(?:please )?(?<like>shorten (?:them|it|those|these))\?*`,
  String.raw`${CLIP} (?:still )?(?:got|has|have) (?<like>(?:the|a) wrong (?:${TITLES}|names?))\b[^.!?;⏎]*`,
  // "The first two titles are a bit long"
  String.raw`\b${WANTED}${CLIP}(?:['’]s?)? ${TITLES}${ARE}(?<like>${SHORTER})`,
  String.raw`\b(?:(?:can|could|should) )?${WANTED}(?:(?:all|the|its|their|these|my) )*${TITLES}(?: ${OF})?${ARE}(?<like>${SHORTER})`,
  String.raw`\b(?:with |${WANTED})(?<like>short(?:er)? titles)\b(?: ${OF})?`,
  String.raw`(?:\b${WANTED})?(?<like>${TITLES} (?:ideas?|suggestions?)) ${OF}`,
  // "Give it its old title back"
  String.raw`\b(?:give|put|get) ${CLIP} (?<like>(?:back )?(?:the|its|their|his|her) ${FORMER} (?:${TITLES}|names?)(?: back)?)\b`,
  String.raw`\b(?:the )?${TITLES} ${OF} (?:(?:should|can|must|has to) )?(?:be |go )?(?<like>back)\b[^.!?;⏎,]*`,
  String.raw`\b(?:put|bring|get|want|have) (?:back )?(?<like>(?:the|its) ${FORMER} ${TITLES})\b(?: back| again)*(?: ${OF})?`,
  String.raw`(?<=^|[.!?;:⏎]\s*)(?<like>the ${FORMER} ${TITLES}) (?:back|again|(?:was|were) better)\b`,
]

/** "…, something with the bees", "… about the bees", "…, not so long" */
const HINT = String.raw`(?<hint>,? (?:please )?(?:something|anything|sm?th|maybe|perhaps|one|with|about|not (?:so|that|too|as))\b[^.!?;⏎]*?(?=[.!?;⏎]|$|,? (?:and|but)\b))?`
/** "…, as this one is dull" */
const WHY = String.raw`(?:,? (?:as|because|since|cause|cos)\b[^.!?;⏎]*|[.!?] (?:it|that)['’]s (?:too|so|a bit|rather) (?:long|dull|boring|odd)\b[^.!?;⏎]*)?`

const OPEN = PATTERNS.map(
  (words) => new RegExp(String.raw`${words}${HINT}(?:,? (?:please|pls|thanks)\b)?${WHY}`, 'giu'),
)

/** "I don't need a title on the goat one" */
const REFUSING = /\b(?:don['’]?t|do not|no need for|without) (?:\p{L}+ )?(?:an?|any) titles?\b/iu

const OF_ALL = /\btitles\b/i

/** Which clips are to have another title, where a text doesn't name one */
export function titlesWantedIn(text: string, isClip: IsClip): Naming[] {
  const all = OPEN.flatMap((each) => [...text.matchAll(each)])
  const isOfSome = all.some((found) => clipsIn(found, isClip, true) !== undefined)
  return all.flatMap((found): Naming[] => {
    const { index: start, 0: words } = found
    const { clip, like = '', hint = '' } = found.groups!
    const any = OF_ALL.test(words) ? 'all of them' : 'it'
    const called = clip ? clipsIn(found, isClip, true) : any
    const isRefused = REFUSING.test(text.slice(0, start + words.length))
    if (!called || isRefused) return []
    // "The titles are a bit long. Make the first two shorter": only those are meant.
    const given = isOfSome && !clip ? [] : [{ clip: called, name: '', like: like + hint }]
    return [{ start, end: start + words.length, given }]
  })
}
