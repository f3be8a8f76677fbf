import { setTimeout as sleep } from 'node:timers/promises'

import { openPlanIn, type Project, setsIn } from '../../../../foundation/api/index.ts'
import type { TestService } from '../../../../foundation/api/testing/signed-in-domain.ts'
import { type Card, planOn } from './card-clicks.ts'

const TITLE = 'Tales from the island'
const STORIES = [
  'The ferry once left without its captain. He had gone back for his sandwich. The cook steered us across, singing all the way. Nobody on board has ever complained about the food again.',
  'Our teacher kept a seal in the school pool. It learnt to open the door of the kitchen. By spring it had eaten four hundred fish fingers. The bill still hangs in the hall.',
  'The storm of that year took the roof off the church. We found it two days later on a football field. It had landed exactly on the halfway line. The match was played around it.',
  'My aunt sold umbrellas to tourists. On dry days she watered the street in front of her shop. One summer a journalist caught her with the hose. After that the queue was twice as long.',
  'The lighthouse lamp broke on the longest night. So forty people stood on the rocks with torches. They waved until the sun came up. Three boats found their way home by them.',
  'I was afraid of the sea until I was thirty. Then my daughter fell off the pier. I had jumped before I remembered that I can’t swim. She pulled me out and still tells everybody.',
  'A whale slept in the harbour for a week. No boat could leave, and no letter came. People began to talk to each other again. When it swam away, half of us cried.',
  'Grandfather proposed by radio, on the wrong channel. The whole fishing fleet heard him. Eleven captains answered before she did. All of them came to the wedding.',
  'The bakery burnt down on a Monday. On Tuesday every oven on the island baked bread for it. The baker went from door to door and tasted. He said that mine was the worst.',
]

/** The service works without a pause; this only lets others have the processor. */
const POLL_MS = 5

/** A conversation about a film full of stories, held by the same requests as those of the page */
export async function startStorytellerChat(service: TestService, email: string) {
  const domain = await service.signIn(email)
  await service.control('credits', { email, balance: 100_000 })
  const film = await service.control<{ mediaId: string }>('films', {
    email,
    title: TITLE,
    stories: STORIES,
  })
  const assistant = domain.getAssistantContext()
  const { conversationId } = await assistant.create()
  const opening = { type: 'media' as const, mediaIds: [film.data.mediaId], fileNames: {} }

  const thread = async () => {
    const { messages = [], projects = {}, activeRunId } = await assistant.get(conversationId)
    return { messages, projects, activeRunId, sets: setsIn(messages) }
  }
  const balanceNow = async () => (await domain.getCreditsContext().balance()).balance

  return {
    /** The card that is open after a message, which speaks of the one before it as that was chosen */
    async say(text: string, before?: Card): Promise<Card | undefined> {
      const isFirst = (await thread()).messages.length === 0
      await assistant.sendMessage(
        conversationId,
        {
          clientMessageId: crypto.randomUUID(),
          parts: [...(isFirst ? [opening] : []), { type: 'text', text }],
          reply: true,
          plan: before && { messageId: before.messageId, brief: before.brief },
        },
        { locale: 'en', signal: new AbortController().signal, onEvent: () => {} },
      )
      const { messages, projects, sets } = await thread()
      const open = openPlanIn(messages)
      const original = open?.parts.find((part) => part.type === 'brief')?.brief
      if (!open || !original) return undefined
      const { messageId } = open
      const brief = messageId === before?.messageId ? before.brief : original
      return { messageId, original, brief, projects, sets }
    },

    /** The card after a finished clip got another title on it */
    async rename(card: Card, projectId: string, title: string): Promise<Card> {
      await domain.getProjectContext().rename(projectId, title)
      return { ...card, projects: (await thread()).projects }
    },

    /** The clips that are there once a plan is carried out, what that was to cost, and what it has cost */
    async start(card: Card): Promise<{ clips: Project[]; cost?: number | null; charged: number }> {
      const plan = planOn(card)
      const { basic } = await domain.getAgentRunsContext().estimate(plan)
      const balance = await balanceNow()
      await assistant.start(
        conversationId,
        card.messageId,
        plan === card.original ? undefined : plan,
      )
      while ((await thread()).activeRunId) await sleep(POLL_MS)
      const { projects, sets } = await thread()
      return {
        clips: sets.at(-1)!.map((id) => projects[id]!),
        cost: basic?.creditsExpected,
        charged: balance - (await balanceNow()),
      }
    },
  }
}
