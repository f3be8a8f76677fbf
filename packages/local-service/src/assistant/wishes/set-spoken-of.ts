import { messageLineOf, namesClip, type Reading, readingOf } from '../../requests/index.ts'
import type { Facts } from '../facts.ts'
import { placesAbout, withNames } from '../message/named-clips.ts'
import { presentOf } from '../message/present.ts'
import { wantsOthers, type Wish } from '../wish.ts'
import { wantsBack } from './set-wanted.ts'
import { isMade, speakingOf, together, wishesIn } from './wishes-in-chat.ts'

/** The words of a message that name clips which are there, and no further ones */
function clipNamesIn({ acts, passages }: Reading): string[] {
  if (wantsOthers({ acts })) return []
  const isNamed = passages.filter((each) => namesClip(each) || each.mark === 'unwanted')
  const named = isNamed.length > 0 || acts.includes('order') ? isNamed : passages
  return named.flatMap(({ text }) => text.split(/\s*(?:,|&|\band\b)\s*/i)).filter(Boolean)
}

/** Where a clip is open, what is said is said of those of its film. */
export function withSetOf(wish: Wish, projectId: string): Wish {
  const meant = wishesIn(wish).find(({ results }) => results?.projectIds.includes(projectId))
  return meant && isMade(meant) ? speakingOf(wish, meant) : wish
}

/**
 * Where a message names clips of an earlier film, these are meant from then on. Clips of several films may be called
 * alike, or be named together: then all count together.
 */
export function withClipsSpokenOf(wish: Wish, text: string, facts: Facts): Wish {
  const made = wishesIn(wish).filter(isMade)
  const [present] = made
  if (!present || (made.length < 2 && present === wish)) return wish
  const said = readingOf(messageLineOf(text), presentOf(present, facts).present)
  const isBack = wantsBack(said)
  const clipsOf = ({ results, makings = {} }: Wish) =>
    withNames(isBack ? facts.resultsOf(Object.keys(makings)) : results!, facts)
  const titles = [...new Set(made.flatMap((set) => set.results!.titles))]
  const titled = titles
    .filter((title) => title && text.toLowerCase().includes(title.toLowerCase()))
    .map((title) => made.filter(({ results }) => results!.titles.includes(title)))
  const named = clipNamesIn(said)
    .map((name) => made.filter((set) => placesAbout(name, clipsOf(set)).length > 0))
    .filter(({ length }) => length > 0)
  const known = titled.length > 0 ? titled : named
  if (known.length === 0 || (present === wish && known.every((sets) => sets.includes(wish))))
    return wish
  const [meant, other] = made.filter((set) => known.every((sets) => sets.includes(set)))
  if (meant && !other) return speakingOf(wish, meant)
  return together(
    wish,
    made.filter((set) => known.some((sets) => sets.includes(set))),
    facts,
  )
}
