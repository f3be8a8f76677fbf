import type { Aspect } from '@kavrix/service-records'

import { shapeIn } from '../../../requests/index.ts'

/** Where people post clips, with the shapes that these have there, the likeliest first */
const PLACES: [string, Aspect[]][] = [
  [String.raw`(?:insta(?:gram)?|ig|facebook|fb)(?! (?:reel|stor))`, ['1:1', '9:16']],
  [String.raw`(?:youtube|yt)(?! shorts?)`, ['16:9']],
  [
    String.raw`(?:tik ?tok|(?:(?:youtube|yt) )?shorts|(?:insta(?:gram)? )?(?:reels?|stor(?:y|ies)))`,
    ['9:16'],
  ],
  [String.raw`(?:web ?(?:site|page)|home ?page)`, ['16:9', '1:1']],
]
const PLACE = new RegExp(String.raw`\b(?:${PLACES.map(([place]) => place).join('|')})\b`, 'gi')
const CLIPS = String.raw`(?:ones?|clips?|videos?|versions?)`
const POSTED = PLACES.map(([place, shapes]): [RegExp, Aspect[]] => [
  new RegExp(
    String.raw`\b${place} ${CLIPS}\b|\b(?:${CLIPS}|two|three|four|\d) (?:for|on) (?:the |my |our )?${place}\b`,
    'i',
  ),
  shapes,
])

/** "Our Instagram clips", but not "a YouTube video" */
export const CLIPS_POSTED = String.raw`(?:all|both|every|each|the|my|our|your) (?:of (?=the|my|our))?(?:(?:the|my|our|your) )?(?:\d+ |two |three |four )?(?:${PLACES.map(([place]) => place).join('|')}) ${CLIPS}\b`

/** The shapes that clips may have which some words tell by where they are posted: "the YouTube ones", "the ones for TikTok" */
export function shapesPosted(words: string): Aspect[] | undefined {
  const [posted, shapes] = POSTED.find(([each]) => each.test(words)) ?? []
  // "The square one for TikTok"
  const said = posted && shapeIn(words.replace(posted, ' '))
  return said ? [said] : shapes
}

/** What words that tell clips by where they are posted say of them beside that */
export const withoutPlacePosted = (words: string): string =>
  shapesPosted(words) ? words.replaceAll(PLACE, '') : words
