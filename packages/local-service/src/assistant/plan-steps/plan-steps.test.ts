import { expect, test } from 'vitest'

import type { Brief } from '../../runs/brief.ts'
import type { PricedPlans } from '../answers/plans-told/priced-plans.ts'
import type {
  Message,
  MessagePart,
  StoredConversation,
} from '../conversation/conversation-shelf.ts'
import { partsOf, type ReplyFinder } from '../turns/found-replies.ts'
import { withPlansBefore } from './plan-steps.ts'

const cardOf = (brief: Brief, summary = ''): MessagePart => {
  return { type: 'brief', brief, estimate: {}, savedStyle: null, summary }
}

/** All that is read of a conversation is its plan; only thanks change none. */
const findReply: ReplyFinder = async ({ messages }) => {
  const read = messages.flatMap(({ role, parts }) =>
    parts.flatMap((part) => {
      if (part.type === 'media') return part.mediaIds
      if (part.type === 'brief') return part.brief.language ?? []
      return part.type === 'text' && role === 'USER' && part.text !== 'OK' ? part.text : []
    }),
  )
  if (read.at(-1) === 'Thanks') return { text: 'Any time.' }
  if (read.at(-1) === 'Hm') return { text: 'What do you mean?', isOfClips: true }
  return { text: 'Here it is.', card: cardOf({ request: read.join(', ') } as Brief) }
}

const propose = ((_user, brief, summary, words) => {
  return { ...words, card: cardOf(brief, summary) }
}) as PricedPlans['propose']

/** Tells after each message what its plan was made of, and where one may go from there. */
function openChat() {
  const messages: Message[] = []
  const answerTo = withPlansBefore(findReply, { propose })
  const say = (role: Message['role'], parts: MessagePart[]): void => {
    const place = { messageId: '', seq: messages.length, clientMessageId: null, createdAt: '' }
    messages.push({ ...place, role, parts })
  }
  return {
    say,
    async write(text: string, ...files: string[]) {
      const media: MessagePart[] = files.length > 0 ? [{ type: 'media', mediaIds: files }] : []
      say('USER', [...media, { type: 'text', text }])
      const reply = await answerTo({ messages } as StoredConversation, 'en')
      say('ASSISTANT', partsOf(reply))
      const plan = reply.card?.type === 'brief' ? reply.card.brief.request : undefined
      return [plan, ...(reply.ways ?? []).map(({ step }) => step)]
    },
    /** As the card of the open plan was changed by hand */
    choose(language: string) {
      const card = messages.at(-1)!.parts.find((part) => part.type === 'brief')!
      card.brief = { ...card.brief, language }
    },
  }
}

test('whoever has changed a plan goes back and forward, and goes on from where they are', async () => {
  const { write } = openChat()
  expect(await write('Three')).toEqual(['Three'])
  expect(await write('Wide')).toEqual(['Three, Wide', 'back'])
  expect(await write('Short')).toEqual(['Three, Wide, Short', 'back'])
  expect(await write('Back to the plan before')).toEqual(['Three, Wide', 'back', 'forward'])
  expect(await write('Thanks')).toEqual([undefined])
  expect(await write('Back to the plan before')).toEqual(['Three', 'forward'])
  expect(await write('OK')).toEqual(['Three', 'forward'])
  expect(await write('Forward to the later plan')).toEqual(['Three, Wide', 'back', 'forward'])
  expect(await write('Forward to the later plan')).toEqual(['Three, Wide, Short', 'back'])
  expect(await write('Back to the plan before the last two')).toEqual(['Three', 'forward'])
  expect(await write('Square')).toEqual(['Three, Square', 'back'])
  expect(await write('Undo that, and make them square')).toEqual([
    'Three, and make them square',
    'back',
  ])
})

test('what was chosen on a card is there again, on the way back and forward', async () => {
  const { write, choose } = openChat()
  await write('Three')
  choose('by hand')
  expect(await write('Wide')).toEqual(['Three, by hand, Wide', 'back'])
  choose('again')
  await write('Back to the plan before')
  expect(await write('Short')).toEqual(['Three, by hand, Short', 'back'])
  await write('Back to the plan before')
  choose('otherwise')
  await write('Forward to the later plan')
  await write('Back to the plan before')
  expect(await write('Square')).toEqual(['Three, otherwise, Square', 'back'])
})

test('files outlast the message that has brought them', async () => {
  const { write } = openChat()
  await write('Three', 'talk')
  await write('Two of this one', 'walk')
  await write('Back to the plan before')
  expect(await write('Wide')).toEqual(['talk, Three, walk, Wide', 'back'])
})

test('an answer without a plan leads to one to choose from, and no word of that is read later', async () => {
  const { say, write } = openChat()
  expect(await write('Hm')).toEqual([undefined])
  say('ASSISTANT', [{ type: 'projects', projectIds: ['a'], collectionId: null, clips: ['a'] }])
  expect(await write('Hm')).toEqual([undefined, 'choose'])
  expect(await write('Thanks')).toEqual([undefined])
  expect(await write('let me choose myself')).toEqual(['Hm, Hm, Thanks, Choose by hand'])
  // Its card is still there to click in.
  expect(await write('Hm')).toEqual([undefined])
  expect(await write('Wide')).toEqual(['Hm, Hm, Thanks, Hm, Wide', 'back'])
})

test('nobody goes back behind a run, or to a plan that never was', async () => {
  const { say, write } = openChat()
  await write('Three')
  await write('Wide')
  say('ASSISTANT', [{ type: 'run', runId: 'run' }])
  say('ASSISTANT', [{ type: 'projects', projectIds: ['a'], collectionId: null, clips: ['a'] }])
  expect(await write('Undo')).toEqual([undefined, 'choose'])
  expect(await write('One more')).toEqual(['Three, Wide, One more'])
  expect(await write('Back to the plan before')).toEqual([undefined])
  expect(await write('Undo')).toEqual(['Three, Wide, One more, Undo', 'back'])
})

test('what takes back a title, or makes a clip anew, leads to no other plan', async () => {
  const { say, write } = openChat()
  await write('Three')
  await write('Wide')
  const titles = [{ projectId: 'a', title: 'The sea' }]
  const options = [{ label: 'Undo', reply: 'Undo', titles }]
  say('USER', [{ type: 'text', text: 'Call it Salt' }])
  say('ASSISTANT', [{ type: 'choices', options }])
  expect(await write('Oh, undo that')).toEqual(['Three, Wide, Call it Salt, Oh, undo that', 'back'])
  expect(await write('Redo the last one')).toEqual([
    'Three, Wide, Call it Salt, Oh, undo that, Redo the last one',
    'back',
  ])
})
