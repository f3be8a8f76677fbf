import {
  type Form,
  isLength,
  lengthNamed,
  type Order,
  type PlanLine,
} from '../../../requests/index.ts'

const MINUTE = 60_000
const CLIP = /\b(?:clip|short|reel|tiktok|story|post)s?\b/i
/** "Best moment, once upright and once wide", "the funniest one in square" */
const MOMENT =
  /\b(?:moment|highlight|scene)s?\b|\b(?:best|(?!rest|west|test|guest)\p{L}{2,}est) (?:one|bit|part|thing|line)s?\b/iu

type Assumed = { form: Form; lines: PlanLine[] }

/**
 * What a video becomes where somebody orders something and doesn't say what: they see it in the plan, and
 * can correct it. A new shape alone, or a part that is to go, leaves all the rest.
 */
export function formAssumed({ said, without, places }: Order): Assumed {
  const { text, looks, passages } = said
  const length = lengthNamed(passages.filter(isLength), MINUTE)
  if (length && length.bestMs >= MINUTE)
    return {
      form: 'summary',
      lines: [
        ['As', 'a summary'],
        ['Lasting', length.phrase],
      ],
    }
  const isOut = without.length > 0 || places.some((place) => place.isOut)
  const isOfAll =
    isOut || (looks.aspect !== undefined && passages.length === 0 && !MOMENT.test(text))
  if (isOfAll && !CLIP.test(text)) return { form: 'edit', lines: [] }
  return { form: 'clips', lines: [] }
}
