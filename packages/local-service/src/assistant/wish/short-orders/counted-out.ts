import { countNamed } from '../../../requests/index.ts'

const COUNT = String.raw`(?<count>one|two|three|four|five|six|\d+)(?: (?:of (?:them|these|those|(?:my|the) clips)|clips|ones))?`
const NAMES = String.raw`(?: now| please)?(?:,| -| –|:) (?:namely |that is )?(?<names>[^.!?;]+)`
/** But not "the long one" */
const ITSELF = String.raw`(?<!\b(?!(?:and|but|so|think|says?|maybe|then|now) )[\p{L}'’]+ (?=one\b))`
const GOING = new RegExp(
  String.raw`\b${ITSELF}${COUNT} (?<going>(?:can|could|may|should|must|have to|has to) go)${NAMES}`,
  'giu',
)
const TAKING = new RegExp(
  String.raw`\b(?<taking>drop|delete|remove|lose|bin|scrap|ditch|throw out|take out) ${COUNT}${NAMES}`,
  'gi',
)
const BETWEEN = /(\s*,\s*(?:and\s+)?|\s+and\s+)/
const NAME = /^(?:the|my|our|number|clip)\b/i

/**
 * "Two of them can go, the phones and the pilot": whoever counts the clips that go, and then names as many, keeps none of
 * these.
 */
export function withCountedNamed(text: string): string {
  const told = (order: string, ...found: unknown[]): string => {
    const { count, names, going, taking } = found.at(-1) as Record<string, string | undefined>
    const parts = names!.split(BETWEEN)
    const end = 2 * countNamed(count!, 1)! - 1
    const own = parts.slice(0, end)
    if (own.length < end || !own.every((part, at) => at % 2 === 1 || NAME.test(part))) return order
    const named = own.map((part, at) => (at % 2 === 1 ? ' and ' : part)).join('')
    const rest = parts.slice(end).join('')
    return taking ? `${taking} ${named}${rest}` : `${named} ${going}${rest}`
  }
  return text.replace(GOING, told).replace(TAKING, told)
}
