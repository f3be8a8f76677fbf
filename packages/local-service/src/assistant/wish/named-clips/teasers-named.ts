import type { Successors } from '../clip-set/clip-set.ts'
import { formOf, type Wish } from '../wish.ts'
import { clipsNumbered } from './clips-described.ts'

/** "The teaser", "our short trailer", but not "a teaser", "the teaser text" */
const TEASER =
  /(?<!\bas )\b(?:the|this|that|my|our) (?:(?:short|little|first|old|finished) )?(?:teaser|trailer)(?: (?:clip|one))?\b(?! \w*(?:text|title)s?\b)/gi

/** "Trailer also upright", but not "teaser in 20 seconds" */
const BARE =
  /(?<=(?:^|[.!?,;]\s+)(?:(?:and|but|ok|now|please|pls|make) )*)(?:teaser|trailer)(?= (?:also|too|as well|is|has|needs?|stays?|should|can|out)\b)/gi

/** "In full, beside the teaser": what stays beside a longer one of its story is the short one. */
const BESIDE = new RegExp(
  String.raw`(?<=\b(?:beside|next to|alongside|in addition to) )(?:${TEASER.source})`,
  'gi',
)

/** The clips that were made as teasers, and those that came in the place of one */
export function teasersAfter(wish: Wish, projectIds: string[], successors: Successors): string[] {
  const { teasers = [], teasersOrdered = 0 } = wish
  const news = projectIds.filter((id) => !Object.values(successors).includes(id))
  const next =
    formOf(wish) === 'teaser' ? projectIds : teasers.flatMap((id) => successors[id] ?? [])
  const added = teasersOrdered > 0 ? news.slice(-teasersOrdered) : []
  return [...new Set([...teasers, ...next, ...added])]
}

/** Beside other clips, a teaser is called by its number. */
export function withTeaserNumbered(text: string, there: Wish): string {
  const { results, teasers = [] } = there
  const { projectIds } = results!
  const [place, other] = projectIds.flatMap((id, at) => (teasers.includes(id) ? at : []))
  const isOne = place !== undefined && other === undefined && formOf(there) === 'clips'
  return isOne
    ? text
        .replaceAll(BARE, 'the $&')
        .replaceAll(BESIDE, 'the short one')
        .replaceAll(TEASER, clipsNumbered([place]))
    : text
}

const NO_TEASER =
  /\b(?:no|without an?|forget the|skip the|drop the|leave out the) (?:teaser|trailer)\b/gi

/** Beside other clips of an open plan, its teaser is the last one. */
export const withTeaserPlanned = (text: string, plan: Wish): string =>
  !plan.isDone && plan.teasersOrdered === 1 && formOf(plan) === 'clips'
    ? text.replaceAll(NO_TEASER, 'delete the last one').replaceAll(TEASER, 'the last one')
    : text
