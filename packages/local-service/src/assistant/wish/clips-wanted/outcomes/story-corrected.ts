import type { Outcome } from '@kavrix/request-reader'

import { topicPhraseOf } from '../../../../requests/index.ts'
import type { Facts } from '../../facts.ts'
import { tellingIn } from '../../named-clips/telling-words.ts'
import type { Latest } from '../../wish.ts'
import { BESIDE } from '../named/sure-changes.ts'
import { asPlanned } from '../there/as-it-is.ts'
import { isTold } from '../there/planned.ts'
import type { Story } from '../there/stories-known.ts'

/** What a planned clip was asked for */
const topicsOf = ({ planned }: Story): string[] =>
  planned.flatMap(({ told }) => told?.topics?.slice(0, 1) ?? [])

const partOf = ({ whole, planned }: Story) =>
  whole ?? planned.flatMap(({ told }) => (told && isTold(told) ? told : []))[0]

/**
 * "No, the one where Rosa talks about her dad", where a plan has one of Rosa: who says more of what they have asked for
 * corrects that clip, and no other one. Nothing where a message may mean anything else.
 */
export function withStoryCorrected(
  { acts, said: { text, passages } }: Latest,
  stories: Story[],
  facts: Facts,
): Outcome | undefined {
  const [wanted, ...others] = passages
  const isCorrection = acts.every((act) => act === 'change') && !BESIDE.test(text)
  if (wanted?.mark !== 'wanted' || others.length > 0 || !isCorrection) return undefined
  const stems = tellingIn(wanted.text)
  const isOfSame = (topic: string): boolean => {
    const asked = tellingIn(topic)
    return (
      asked.length > 0 && asked.length < stems.length && asked.every((each) => stems.includes(each))
    )
  }
  const [corrected, other] = stories.filter((story) => topicsOf(story).some(isOfSame))
  const heard = stories.filter((story) => partOf(story) !== undefined)
  const told =
    facts.toldOf(
      topicPhraseOf(wanted.text),
      heard.map((story) => partOf(story)!),
    ) ?? []
  const meant = heard[told.indexOf(Math.max(...told))]
  if (!corrected || other || !meant || Math.max(...told) === 0) return undefined
  const after = asPlanned(stories)
  if (meant === corrected || meant.planned.length > 0) return after
  const { shapes, extent } = after.stories[stories.indexOf(corrected)]!
  return {
    ...after,
    stories: after.stories.map((story, at) => {
      if (stories[at] === corrected) return { ...story, shapes: [] }
      return stories[at] === meant ? { shapes, extent } : story
    }),
  }
}
