import type { JoinedClip } from '../../../runs/brief.ts'
import { clausesSaid } from '../clips-together/clauses-said.ts'
import { type Joinable, storiesCalled, withStories } from '../clips-together/joinable-clips.ts'
import { namesSaidIn } from '../clips-together/names-said.ts'
import { isShownIn, storyNamed, unknownStory } from '../clips-together/stories-found.ts'
import type { Facts } from '../facts.ts'
import { namesNone, placesNamed } from '../named-clips/named-clips.ts'
import { tellingIn } from '../named-clips/telling-words.ts'

const ADDING = /\b(?:add|put|include|insert|attach|append)\b/i

/** What there is to put together, and behind it the stories that a text names and no clip shows */
export function withStoriesSaid(joinable: Joinable, text: string, facts: Facts): Joinable {
  const { joins, names, shapes } = joinable
  const said = clausesSaid(text).flatMap((clause) =>
    namesSaidIn(clause, names).map((name) => {
      return { ...name, isOrdered: name.isSure && ADDING.test(clause.text) }
    }),
  )
  const stories = said.flatMap(({ text: title, isOrdered }): JoinedClip[] => {
    const places = placesNamed(title, { ...names, meant: undefined })
    const stems = tellingIn(title)
    const isTold = (words = ''): boolean => stems.every((stem) => tellingIn(words).includes(stem))
    const isKnown = places.some((at) =>
      isTold(`${names.titles[at]} ${names.topics?.[at]} ${names.said?.()[at]}`),
    )
    if (namesNone(title) || isKnown) return []
    const story = storyNamed(title, facts)
    // "The van being sold" is no other story of a van, if one tells that.
    if (places.length > 0 && !(story && isTold(facts.saidWithin(story)))) return []
    // Somebody has still to look for what no story is called.
    if (!story) return isOrdered ? [unknownStory({ text: title, start: 0 })] : []
    const isShown = joins.some((each) => isShownIn(each, story))
    return isShown ? [] : [{ title, parts: [story], sought: 1 }]
  })
  return {
    ...joinable,
    joins: [...joins, ...stories],
    names: withStories(names, storiesCalled(stories, facts)),
    shapes: [...shapes, ...stories.flatMap(() => shapes[0] ?? [])],
  }
}
