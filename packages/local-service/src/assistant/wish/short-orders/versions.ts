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
