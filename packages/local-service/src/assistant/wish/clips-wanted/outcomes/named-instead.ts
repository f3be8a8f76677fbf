import type { Outcome, StoryAfter } from '@kavrix/request-reader'

import { tellingStemsIn } from '../../../../english/words.ts'
import type { Reading } from '../../../../requests/index.ts'
import { tellingIn } from '../../named-clips/telling-words.ts'
import { isToldBy } from '../shown/new-stories.ts'
import { isUntold, type Story } from '../there/stories-known.ts'

/** The story that says the most of all that a name does, if no clip tells it yet */
function storyNamed(words: string, stories: Story[]): Story | undefined {
  const stems = tellingIn(words)
  const worths = stories.map(({ known }) => {
    const said = tellingStemsIn(known.said).filter((stem) => stems.includes(stem))
    return stems.every((stem) => said.includes(stem)) ? said.length : 0
  })
  const most = Math.max(1, ...worths)
  const [meant, ...others] = stories.filter((_, at) => worths[at] === most)
  return meant && others.length === 0 && isUntold(meant) ? meant : undefined
}

/** "Instead of the shoes the relay girls" */
const INSTEAD_OF =
  /\b(?:instead of|in place of|rather than) (?:(?:the|my|our|that) )?(?<name>(?<first>[\p{L}'’-]+)(?: [\p{L}'’-]+)?)/iu

/** The new clip in whose place a correction wants another one goes, where something comes for it. */
export function withPlaceGiven<After extends Outcome>(
  after: After,
  stories: Story[],
  { text }: Reading,
): After {
  const { name, first } = INSTEAD_OF.exec(text)?.groups ?? {}
  const isComing = (at: number): boolean => after.stories[at]!.shapes.length > 0
  const isAnyNew = after.added > 0 || stories.some((each, at) => isUntold(each) && isComing(at))
  if (!name || !isAnyNew) return after
  const news = [...stories.keys()].filter(
    (at) => stories[at]!.clips.length === 0 && stories[at]!.planned.length > 0,
  )
  const [going, other] =
    [name, first!]
      .map((words) => news.filter((at) => isToldBy(words, stories[at]!.known)))
      .find(({ length }) => length > 0) ?? []
  if (going === undefined || other !== undefined) return after
  const left = after.stories.map((each, at): StoryAfter =>
    at === going ? { ...each, shapes: [] } : each,
  )
  return { ...after, stories: left }
}

/** "Not the letter again, the moon one please": for a new clip that goes from a plan comes what somebody names, and not just any other. */
export function withNamedInstead<After extends Outcome>(
  after: After,
  stories: Story[],
  { passages }: Reading,
): After {
  const isComing = (story: Story): boolean =>
    after.stories[stories.indexOf(story)]!.shapes.length > 0
  const [going] = stories.filter(
    (each) => each.clips.length === 0 && each.planned.length > 0 && !isComing(each),
  )
  const named = passages
    .filter(({ mark }) => mark === 'wanted' || mark === 'results')
    .flatMap(({ text }) => storyNamed(text, stories) ?? [])
  const [meant, ...others] = new Set(named)
  const anyOther = stories.find((each) => isUntold(each) && isComing(each))
  const isOfAny = after.added > 0 || anyOther !== undefined
  if (!going || !meant || others.length > 0 || isComing(meant) || !isOfAny) return after
  return {
    ...after,
    added: anyOther ? after.added : after.added - 1,
    stories: after.stories.map((each, at): StoryAfter => {
      if (stories[at] === meant) return { shapes: going.known.planned, extent: 'same' }
      return stories[at] === anyOther ? { ...each, shapes: [] } : each
    }),
  }
}
