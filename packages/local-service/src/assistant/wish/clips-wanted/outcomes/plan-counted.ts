import type { Outcome, StoryAfter } from '@kavrix/request-reader'

import { countNamed, type Reading } from '../../../../requests/index.ts'
import { speaksOfOthers } from '../../clips-spoken-of/number-words.ts'
import { isTelling } from '../../marked.ts'
import { type Latest, wantsOthers } from '../../wish.ts'
import { isToldBy } from '../shown/new-stories.ts'
import type { Story } from '../there/stories-known.ts'

/** How many clips there are to be, where a message only counts all of them; "2 and 3 wide" are clips by their numbers. */
function countOfAll({ passages, looks, ofSome }: Reading): number | undefined {
  const [number, other] = passages.filter(({ mark }) => /^(?:count|some|further)$/.test(mark))
  const isOfLook = (looks.aspect ?? looks.length ?? ofSome) !== undefined
  return number?.mark === 'count' && !other && !isOfLook ? countNamed(number.text) : undefined
}

/**
 * "Make it four", "I said two clips: the van and the oven": a first plan has as many clips as a message counts, those that
 * it names among them, and then those that are planned already.
 */
export function withPlanCounted<After extends Outcome>(
  after: After,
  latest: Latest,
  stories: Story[],
): After {
  const { said } = latest
  const isOfOthers = wantsOthers(latest) || speaksOfOthers(said.text)
  const count = isOfOthers ? undefined : countOfAll(said)
  const isRefusing = said.passages.some(({ mark }) => mark === 'unwanted' || mark === 'results')
  const shapes = [...after.stories, ...stories.map(({ known }) => ({ shapes: known.planned }))]
  if (!count || shapes.some((each) => each.shapes.length > 1)) return after
  const all = [...stories.keys()]
  const names = said.passages.filter(({ mark, text }) => mark === 'wanted' && isTelling(text))
  const isNamed = (at: number): boolean =>
    names.some(({ text }) => isToldBy(text, stories[at]!.known))
  const isComing = (at: number): boolean => after.stories[at]!.shapes.length > 0
  // "Four, but not the van": what is refused stays away.
  const isPlanned = (at: number): boolean =>
    stories[at]!.planned.length > 0 && (isComing(at) || !isRefusing)
  // What is named and told by no story that is known is looked for.
  const open = names.filter(({ text }) => !stories.some(({ known }) => isToldBy(text, known)))
  const named = all.filter((at) => isNamed(at) && (isComing(at) || isPlanned(at)))
  const others = all.filter((at) => !isNamed(at) && (isPlanned(at) || isComing(at)))
  const inOrder = [
    ...named,
    ...others.filter(isPlanned),
    ...others.filter((at) => !isPlanned(at)),
  ].slice(0, Math.max(named.length, count - Math.min(open.length, after.added)))
  return {
    ...after,
    stories: after.stories.map((story, at): StoryAfter => {
      if (!inOrder.includes(at)) return { ...story, shapes: [] }
      return isComing(at) ? story : { shapes: stories[at]!.known.planned, extent: 'same' }
    }),
    added: Math.max(0, count - inOrder.length),
  }
}
