import type { Aspect } from '@kavrix/service-records'

const PHONES = String.raw`phones?|telephones?|mobiles?|tik ?toks?|insta(?:gram)?|reels?|shorts`
const SCREENS = String.raw`you ?tube(?! shorts?)|(?:big|large) screens?|projectors?|cinema|television|telly|tv`
const PAGES = String.raw`web ?(?:site|page)s?|home ?pages?`

/** "As a story", "upright for stories", but not "as a story it's sad" */
const AS_STORY = String.raw`(?:as (?:an? )?|for (?:insta(?:gram)? )?)stor(?:y|ies)(?=\W*$|[,.;!?]| (?:too|also|as well|please|pls|and|but)\b)`
const UPRIGHT = new RegExp(
  String.raw`\b(?:(?:${PHONES}|(?:for|in|on) (?:the|my|our) stories)\b|${AS_STORY})`,
  'i',
)
const WIDE = new RegExp(String.raw`\b(?:${SCREENS}|${PAGES})\b`, 'i')

/** The shape that clips usually have which somebody made for a place: "the two for the website" */
export const shapeOfUse = (text: string): Aspect | undefined =>
  UPRIGHT.test(text) ? '9:16' : WIDE.test(text) ? '16:9' : undefined

const WHOSE = String.raw`(?:(?:the|an?|my|our|your|his|her|their|\p{L}+['’]s?) ){0,2}(?:\p{L}+ )?`
const FORMS = String.raw`(?:ones?|clips?|videos?|versions?|formats?|shapes?|sizes?)`
const placesWanted = (places: string): string =>
  String.raw`\b(?:for|on|in|as|4) ${WHOSE}(?:${places})\b|\b(?:${places})(?= ${FORMS}\b)`

/** "For our Reels", "a YouTube version", but not "the night when the telly broke" */
export const PLACE_WANTED = placesWanted(`${PHONES}|${SCREENS}|${PAGES}|stories`)

const NETWORK = String.raw`(you ?tube(?: shorts?)?|tik ?tok|insta(?:gram)?(?: reels)?|reels|shorts)\b`
const PAIR = String.raw`${NETWORK}(?: and | n | plus | ?[&+] ?)(?:for )?${NETWORK}`
const BOTH_PLACES = new RegExp(
  String.raw`\bboth\b\W*(?:(?:please|pls|of them|places|channels|platforms)\b\W*)*(?:(?:for|on) )?${PAIR}|${PAIR}\W*\bboth\b`,
  'i',
)

/** "For both, YouTube and Instagram": the shapes that clips have at two places, where these differ */
export function shapesOfBothPlaces(text: string): Aspect[] {
  const places = (BOTH_PLACES.exec(text) ?? []).slice(1).filter(Boolean)
  const shapes = new Set(places.flatMap((place) => shapeOfUse(place) ?? []))
  return shapes.size > 1 ? [...shapes] : []
}

/** "2 reels", "a short for YouTube" */
const POSTED_UPRIGHT = new RegExp(
  String.raw`\b(?:tik ?toks?|insta(?:gram)?|reels?|shorts)\b|\b(?:an?|one|another|youtube) short(?= (?:for|of|about|on|with)\b|\W*$)|\b${AS_STORY}`,
  'i',
)
/** A page shows clips of any shape. */
const SHOWN_WIDE = new RegExp(placesWanted(SCREENS), 'iu')

/**
 * The shape of clips that are made for a place. Of several places, some clips may have the shape of their own: the
 * others are wide.
 */
export function shapeOfPlace(text: string, hasOwnShapes = false): Aspect | undefined {
  const isWide = SHOWN_WIDE.test(text)
  if (POSTED_UPRIGHT.test(text)) return isWide && hasOwnShapes ? '16:9' : '9:16'
  return isWide ? '16:9' : undefined
}
