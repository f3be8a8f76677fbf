import { isMade, type JoinedClip } from '../../../runs/brief.ts'
import type { Facts } from '../facts.ts'
import { namesNone, placesNamed } from '../named-clips/named-clips.ts'
import type { Wish } from '../wish.ts'
import { clausesSaid } from './clauses-said.ts'
import { type Joinable, storiesCalled, withStories } from './joinable-clips.ts'
import { namesSaidIn } from './names-said.ts'
import { isShownIn, storyNamed } from './stories-found.ts'
import { wantsOwnClip } from './stories-ordered.ts'

/** What a correction names */
export const namesCorrected = (text: string, { names }: Joinable): string[] =>
  clausesSaid(text).flatMap((clause) => namesSaidIn(clause, names).map((each) => each.text))

/**
 * What there is to put together, and behind it the stories that a correction names and no clip shows. Beside other new
 * clips, these only come for something, or into what the text calls one.
 */
export function withStoriesSaid(
  joinable: Joinable,
  text: string,
  plan: Wish,
  facts: Facts,
): Joinable {
  const { joins, names, shapes } = joinable
  const isOnly = plan.clips!.filter(isMade).every((clip) => clip.joins)
  const isOfWhole = clausesSaid(text).some((each) => each.isOfWhole || each.role === 'not')
  if (wantsOwnClip(text) || !(isOnly || isOfWhole)) return joinable
  const stories = namesCorrected(text, joinable).flatMap((title): JoinedClip[] => {
    const isKnown = placesNamed(title, { ...names, meant: undefined }).length > 0
    const story = isKnown || namesNone(title) ? undefined : storyNamed(title, facts)
    const isShown = story && joins.some((each) => isShownIn(each, story))
    return story && !isShown ? [{ title, parts: [story], sought: 1 }] : []
  })
  return {
    ...joinable,
    joins: [...joins, ...stories],
    names: withStories(names, storiesCalled(stories, facts)),
    shapes: [...shapes, ...stories.flatMap(() => shapes[0] ?? [])],
  }
}
