/*
 * Lets a text speak of stories that no clip shows yet as if they were clips: names in its clauses
 * that reach no clip are looked up among the stories, and what is found joins the list with its
 * own name and shape.
 */
import type { JoinedClip } from '../../../runs/brief.ts'
import type { Facts } from '../facts.ts'
import { namesNone, placesNamed } from '../named-clips/named-clips.ts'
import { clausesSaid } from './clauses-said.ts'
import { type Joinable, storiesCalled, withStories } from './joinable-clips.ts'
import { namesSaidIn } from './names-said.ts'
import { isShownIn, storyNamed } from './stories-found.ts'

/** What there is to put together, and behind it the stories that a text names and no clip shows */
export function withStoriesSaid(joinable: Joinable, text: string, facts: Facts): Joinable {
  const { joins, names, shapes } = joinable
  const said = clausesSaid(text).flatMap((clause) => namesSaidIn(clause, names))
  const stories = said.flatMap(({ text: title }): JoinedClip[] => {
    const isKnown = placesNamed(title, { ...names, meant: undefined }).length > 0
    const story = isKnown || namesNone(title) ? undefined : storyNamed(title, facts)
    const isShown = story && joins.some((each) => isShownIn(each, story))
    return story && !isShown ? [{ title, parts: [story], sought: 1 }] : []
  })
  // Places are indexes into `joins`, so stories go behind the clips and leave earlier places
  // valid. Each takes the first shape, if any.
  return {
    ...joinable,
    joins: [...joins, ...stories],
    names: withStories(names, storiesCalled(stories, facts)),
    shapes: [...shapes, ...stories.flatMap(() => shapes[0] ?? [])],
  }
}
