import { randomUUID } from 'node:crypto'
import { setTimeout as sleep } from 'node:timers/promises'

import type { Brief } from '../runs/brief.ts'
import { storytellerScriptOf } from '../samples/presenters.ts'
import type { Areas } from './own-areas.ts'

/** What somebody tells in a film about a bakery, by what each story is about */
export const BAKERS_STORIES = {
  cat: 'The bakery had a cat called Muffin. She slept in the flour every night. One morning she was white from nose to tail. The postman thought that he had seen a ghost.',
  cake: 'My first wedding cake had five floors. I carried it down the stairs on a rainy Saturday. The top floor slid off and landed on the organist. He played on with cream on his glasses.',
  oven: 'In the winter of the big snow the oven broke. We baked four hundred rolls on the stoves of our neighbours. Every kitchen in the street smelled of poppy seeds. Nobody had to go without breakfast.',
  goose:
    'A goose once walked in through the back door. She ate the sample of our new rye bread. Then she came back with her whole family. Since then the rye bread has a goose on its label.',
  piano:
    'My grandfather hid his recipes in the piano. We only found them when the tuner complained. Between the strings there were sixty pages in pencil. The tuner got a free loaf for the rest of his life.',
}
const SCRIPT = storytellerScriptOf(Object.values(BAKERS_STORIES))

/** A conversation about that film */
export function openBakersChat(areas: Areas, userId: string) {
  const { conversations, credits, drawn, runs, turns } = areas
  credits.setBalance(userId, 1_000, 0)
  const file = { userId, fileName: 'bakers.mp4', sizeBytes: 1, contentType: 'video/mp4' }
  const look = { title: 'Bakers', script: SCRIPT, width: 1_920, height: 1_080 }
  const { mediaId } = drawn.add(file, look)
  const { conversationId } = conversations.add(userId)
  const conversation = () => conversations.get(conversationId)!
  const media = { type: 'media' as const, mediaIds: [mediaId] }
  conversations.say(conversationId, { role: 'USER', parts: [media] })
  return {
    partsThere: () => conversation().messages.flatMap(({ parts }) => parts),
    /** What the assistant answers */
    async say(text: string) {
      const parts = [{ type: 'text' as const, text }]
      const message = { clientMessageId: randomUUID(), parts, language: 'en', wantsReply: true }
      const { body } = turns.take(conversation(), message).answer
      await Array.fromAsync(body as AsyncIterable<Uint8Array>)
      return conversation().messages.at(-1)!.parts
    },
    async carryOut(plan: Brief): Promise<void> {
      const { runId } = runs.start(conversation(), plan)
      conversations.say(conversationId, { role: 'ASSISTANT', parts: [{ type: 'run', runId }] })
      while (conversation().activeRunId) await sleep(20)
    },
  }
}
