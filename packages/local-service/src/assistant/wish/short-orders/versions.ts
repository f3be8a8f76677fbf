import { SHAPE } from '../../../requests/index.ts'

const LOOK = String.raw`(?:(?:much|slightly|a (?:bit|little)) )?(?:shorter|longer|tighter|${SHAPE})`
const EXCHANGED = new RegExp(
  String.raw`\b(?:replace|swap|exchange|switch) (?<name>(?:the|my|our|number|clip|it|that)\b[^.,;:!?]*?) (?:with|for|by|to) an? (?<look>${LOOK}) (?:version|cut|edit)\b(?! (?:of|about|with)\b)`,
  'giu',
)

/** "Replace the goat one with a shorter version" wants the same clip, only shorter. */
export const withVersionTold = (text: string): string =>
  text.replace(EXCHANGED, (...all) => {
    const { name, look } = all.at(-1) as { name: string; look: string }
    return `make ${name} ${look}`
  })

const CLIP = String.raw`(?:the|my|our|number|clip) (?:[\p{L}\d'’-]+)(?: (?:one|clip|story|thing|bit))?`
const NEXT = String.raw`(?:the|an?|one|something|another)\b[^.,;:!?]+`
/** "Instead of the goat the van story, please" */
const BEFORE_NEXT = new RegExp(
  String.raw`(?<=^\W*|[.,;:!?] (?:and )?|\band )instead of (?<old>${CLIP}),? (?:(?:rather|please|maybe) )?(?<next>${NEXT})`,
  'iu',
)

/** What is to come may be named behind what goes for it. */
export const withNextFirst = (text: string): string =>
  text.replace(BEFORE_NEXT, (...all) => {
    const { old, next } = all.at(-1) as { old: string; next: string }
    return `swap ${old} for ${next}`
  })
