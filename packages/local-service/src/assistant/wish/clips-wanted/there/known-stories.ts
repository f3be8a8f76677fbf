import { type KnownStory, phrasesOf } from '@kavrix/request-reader'

import type { Part } from '../../../../choosing/index.ts'
import type { Facts } from '../../facts.ts'
import { isTold } from './planned.ts'
import type { Story } from './stories-known.ts'

/** What a clip of the whole story would show, or else what one shows */
function partsOf({ whole, clips, former, planned, isTogether }: Story, facts: Facts): Part[] {
  if (isTogether) return []
  const [clip] = [...clips, ...former]
  const told = planned.flatMap((each) => (each.told && isTold(each.told) ? each.told : []))
  return whole ? [whole] : clip ? facts.partsOf(clip.projectId) : told.slice(0, 1)
}

/** The stories with how near each is to what the messages speak of; nothing while that is being looked for */
export function knownBy(
  stories: Story[],
  text: string,
  before: string[],
  facts: Facts,
): KnownStory[] | undefined {
  const clips = stories.reduce((sum, { known }) => sum + known.there.length, 0)
  const phrases = phrasesOf(text, before, clips)
  const known = stories.flatMap((story): KnownStory | [] => {
    const parts = partsOf(story, facts)
    if (parts.length === 0) return story.known
    const [nearness, kinds] = [facts.nearnessOf(phrases, parts), facts.kindsOf(parts)]
    return nearness && kinds ? { ...story.known, nearness, kinds } : []
  })
  return known.length === stories.length ? known : undefined
}
