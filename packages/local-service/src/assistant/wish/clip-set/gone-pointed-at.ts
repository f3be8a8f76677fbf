import { uncounted } from '../../../runs/clips/counted-titles.ts'
import type { Facts } from '../facts.ts'
import type { Wish } from '../wish.ts'
import { clipsKnown, goneIn } from './clips-gone.ts'

const TAKEN = String.raw`(?:deleted|removed|dropped|binned|scrapped|ditched|threw (?:out|away)|thrown (?:out|away)|took (?:out|away)|taken (?:out|away)|kicked out|got rid of)`
const CLIPS = String.raw`(?:ones?|clips?|videos?)`
const POINTING = new RegExp(
  String.raw`\b(?:the|that|those) (?:(?<deleted>${CLIPS}) (?:(?:that|which) )?(?:you|u|i|we)(?:['’]ve| have| had| just)* ${TAKEN}|(?:deleted|removed|binned) (?<gone>${CLIPS}))\b|\b(?<all>what|all that|everything) (?:you|u|i|we)(?:['’]ve| have| had| just)* ${TAKEN}\b`,
  'giu',
)

/** What the last change took out of which nothing is there, not even another version; of `several`, more than one may have */
function titlesGone(there: Wish, several: boolean, facts: Facts): string[] {
  const titlesOf = (ids: string[]) => facts.resultsOf(ids).titles.map((each) => uncounted(each)!)
  const left = titlesOf(there.results!.projectIds)
  const each = goneIn(clipsKnown(there, facts)).map((ids) =>
    titlesOf(ids).filter((title) => !left.includes(title)),
  )
  const last = each.findLast(({ length }) => length > 0) ?? []
  return [...new Set(several && last.length === 1 ? each.flat() : last)]
}

/** "The one you deleted, bring it back": a clip that is only told by its having gone, called by its title */
export const withGoneNamed = (text: string, there: Wish, facts: Facts): string =>
  text.replace(POINTING, (words, ...all) => {
    const { deleted, gone, all: those } = all.at(-1) as Record<string, string | undefined>
    const isOfOne = !those && !/s$/i.test(deleted ?? gone!)
    const titles = titlesGone(there, !isOfOne, facts)
    if (titles.length === 0 || (isOfOne && titles.length > 1)) return words
    return titles.map((title) => `the clip "${title}"`).join(' and ')
  })
