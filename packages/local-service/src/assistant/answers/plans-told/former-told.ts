/*
 * Gathers the earlier clips and the latest set from a conversation, groups them by title without
 * its counter, and compares what is said within each group. The outcome goes onto the card of
 * planToChoose.
 */
import { formerIn, setsIn, uncounted } from '@kavrix/service-records'

import type { Brief } from '../../../runs/brief.ts'
import type { StoredConversation } from '../../conversation/conversation-shelf.ts'
import type { Facts } from '../../wish/facts.ts'

/** Clips from before that others are called like, each with the first sentence that none of these says */
export function formerTold(
  { messages }: Pick<StoredConversation, 'messages'>,
  facts: Pick<Facts, 'resultsOf' | 'saidIn'>,
): Brief['former'] {
  const sets = setsIn(messages)
  const former = formerIn(sets)
  const { projectIds, titles } = facts.resultsOf([...former, ...(sets.at(-1) ?? [])])
  const namesakes = Map.groupBy(projectIds, (_, at) => uncounted(titles[at]!))
  return [...namesakes.values()].flatMap((ids) => {
    if (ids.length === 1) return []
    const said = new Map(ids.map((id) => [id, facts.saidIn(id)]))
    return ids
      .filter((id) => former.includes(id))
      .flatMap((projectId) => {
        const others = ids.filter((id) => id !== projectId).map((id) => said.get(id)!)
        // The lookbehind leaves the punctuation on each sentence. The first one found nowhere in
        // the others' words wins, and a clip without such a sentence is dropped.
        const says = said
          .get(projectId)!
          .split(/(?<=[.!?…]) /)
          .find((sentence) => others.every((each) => !each.includes(sentence)))
        return says ? { projectId, says } : []
      })
  })
}
