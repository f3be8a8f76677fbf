import { SHAPE } from '../../../requests/index.ts'

const LOOKING = String.raw`(?:look|feel|seem)(?:s|ed)?\b`
const FAILING = String.raw`(?:does|did)(?:n['’]?t| not) (?:really |quite )?(?:work|fit|suit)\b`
const PRAISE =
  /\b(?:better|best|good|great|nicer?|lovely|perfect|fine|cool|amazing|awesome|beautiful|right|ok(?:ay)?|well)\b/i
const REFUSAL = /\b(?:not|never)\b|n['’]t\b/i

/** "Square looks odd", "square doesn't work", "the whistle looks silly in square" */
const SHAPE_LOOKING = new RegExp(
  String.raw`(?<=^|[.,;!?]\s*|\b(?:hmm?|and|but|no|sorry|oh|ah|ok|well)\s+)${SHAPE}(?: (?:format|version))?(?= (?:(?:just |really |does(?:n['’]t| not) )?${LOOKING}|${FAILING}))`,
  'iu',
)
const LOOKING_IN_SHAPE = new RegExp(
  String.raw`(?<=\b${LOOKING}[^.,;!?]*) (?:in|as) (?:an? )?${SHAPE}\b`,
  'iu',
)

/** What somebody finds fault with is no shape that they order. */
export function withFaultTold(clause: string): string {
  const isPraise = PRAISE.test(clause) && !REFUSAL.test(clause)
  return isPraise ? clause : clause.replace(SHAPE_LOOKING, 'it').replace(LOOKING_IN_SHAPE, '')
}

const OTHERS = String.raw`(?:all )?(?:the|my) (?:others?(?: (?:ones?|clips?|two|three|four|five|\d+))?|rest)`
const LIKING = String.raw`(?:i|we) (?:really |do |quite |just )*(?:like|love)`
const LIKED = new RegExp(
  String.raw`^(?<before>\W*(?:(?:and|but|also|though)\s+)?)(?:(?<named>${OTHERS}),? ${LIKING}|${LIKING} (?<liked>${OTHERS}))(?: (?:a lot|very much|as (?:they|it) (?:are|is)|though))?$`,
  'iu',
)

/** Whoever likes the others wants nothing done with them. */
export const withLikedLeft = (clause: string): string =>
  clause.replace(LIKED, (...all) => {
    const { before, named, liked } = all.at(-1) as Record<string, string | undefined>
    return `${before}leave ${named ?? liked} as they are`
  })

const NAMED = String.raw`(?:the|my|number|clip) (?:(?!\b(?:and|but|while)\b)[^.,;:!?])+?`
const STAYS = '(?:stays|remains)'
const WITHOUT = new RegExp(
  String.raw`(?<=^\W*|[.,;:!?]\s*|\b(?:and|but|while) )(?:(?:only|just) (?<only>${NAMED}) ${STAYS} as it is|(?:(?:only|just) )?(?<name>${NAMED}) (?:${STAYS}|goes|does) without(?: (?:it|that|one))?)(?=\W*$|[.,;:!?])`,
  'giu',
)

/** "Only the ring one stays without" keeps a clip as it is, and throws none away. */
export const withWithoutTold = (text: string): string =>
  text.replace(WITHOUT, (...all) => {
    const { only, name } = all.at(-1) as Record<string, string | undefined>
    return `leave ${only ?? name} as it is`
  })
