import type { Aspect } from '@kavrix/service-records'

import { SHAPE, shapeIn } from '../../../requests/index.ts'
import { isSameStory } from '../clips-wanted/there/story-groups.ts'
import type { Facts, Results } from '../facts.ts'
import { clipsNumbered } from './clips-described.ts'

const CLIPS = String.raw`\b(?:everything|anything|whatever|those|(?:all |any )?(?:of )?(?:the |those |my )?(?:${SHAPE} )?(?:ones|clips|videos))`
const NONE = [
  String.raw`(?:have|has|got)(?: got)? no`,
  String.raw`(?:have|has|do|does)(?:n['’]t| not)(?: have| got| come| exist)?`,
  'with(?:out| no)',
  '(?:are |is )?(?:still )?(?:missing|lacking)',
  // "The ones that aren't square" may have a square version.
  String.raw`(?:are|is)(?:n['’]t| not)(?:(?: yet)? there|(?=[^.,;!?]* (?:yet|so far)\b))`,
].join('|')
const LACKING = new RegExp(
  String.raw`(?<clips>${CLIPS})(?: that| which)? (?:${NONE})(?: (?:any|an?|the|in|as|yet))* (?<none>${SHAPE}\b)(?: (?:versions?|ones?|clips?|yet|so far|already|there))*`,
  'gi',
)
const ONLY = new RegExp(
  String.raw`(?<clips>${CLIPS}) (?:that|which|i|we)(?: (?:are|is|exist|come|i|we|have|got|there))* only(?: (?:are|exist|come|have|got|there|in|an?))* (?<only>${SHAPE}\b)`,
  'gi',
)

/** The places of the clips whose stories are there in no shape that somebody names, or only in that: each story once */
function placesLacking(
  { clips, none, only }: Record<string, string | undefined>,
  { projectIds, shapes }: Results,
  { partsOf }: Facts,
): number[] {
  const [own, named] = [clips, none ?? only].map((words) => shapeIn(words ?? ''))
  const isLacking = (shape: Aspect): boolean => (only ? shape === named : shape !== named)
  const parts = projectIds.map(partsOf)
  return [...parts.keys()].filter((at) => {
    const versions = [...parts.keys()].filter((each) => isSameStory(parts[at]!, parts[each]!))
    const isMeant = own ? shapes[at] === own : versions[0] === at
    return isMeant && versions.every((each) => isLacking(shapes[each]!))
  })
}

/** "Clips 1 and 9, do those upright too" */
const NAMED_FIRST =
  /(?<=^|[.!?:;,]\s*|\b(?:and|but|then)\s+)(clips? \d+(?:(?:, | and )\d+)*)[,:–-]?\s+((?:\p{L}+ ){1,3}?)(?:them|those|these|it)\b/giu

/** "The wide ones that have no upright yet": whoever tells clips by the versions that there are calls them by their numbers. */
export const withLacking = (text: string, results: Results, facts: Facts): string =>
  [LACKING, ONLY]
    .reduce(
      (left, pattern) =>
        left.replaceAll(pattern, (words: string, ...found: unknown[]) => {
          const groups = found.at(-1) as Record<string, string | undefined>
          return clipsNumbered(placesLacking(groups, results, facts)) || words
        }),
      text,
    )
    .replaceAll(NAMED_FIRST, '$2$1')
