import { expect, test } from 'vitest'

import type { Message } from '../conversation/conversation-shelf.ts'
import { wishAfterAll } from './earlier-wish.ts'
import type { Facts } from './facts.ts'
import type { Wish } from './wish.ts'

const messagesOf = (...texts: string[]): Message[] =>
  texts.map((text, at) => ({
    messageId: `${at}`,
    clientMessageId: null,
    seq: at,
    role: 'USER',
    createdAt: '2026-03-01T12:00:00Z',
    parts: [{ type: 'text', text }],
  }))

/** Each message names a clip, and asks for what is said there. */
function wishFor(messages: Message[], said: Record<string, string>) {
  const read: string[] = []
  const facts = { isDelivered: true, saidIn: (id: string) => said[id] } as unknown as Facts
  const after = (wish: Wish, { parts: [part] }: Message, { saidIn }: Facts): Wish => {
    const name = part?.type === 'text' ? part.text : ''
    read.push(name)
    return { ...wish, request: `${wish.request} ${saidIn(name)}` }
  }
  return { request: wishAfterAll(messages, facts, after).request, read }
}

test('of a conversation that goes on, only what is new is read', () => {
  const said = { dog: 'It barked', cat: 'It slept', cow: 'It ate' }
  expect(wishFor(messagesOf('dog', 'cat'), said).read).toEqual(['dog', 'cat'])
  const next = wishFor(messagesOf('dog', 'cat', 'cow'), { ...said })
  expect(next).toEqual({ request: ' It barked It slept It ate', read: ['cow'] })
  expect(wishFor(messagesOf('dog', 'cow'), said).read).toEqual(['cow'])
  expect(wishFor(messagesOf('cow', 'dog'), said).read).toEqual(['cow', 'dog'])
})

test('whatever has changed since is read as it is now, from the first message on that asked for it', () => {
  const messages = messagesOf('hen', 'pig', 'fox')
  const said = { hen: 'It ran', pig: 'It lay', fox: 'It hid' }
  wishFor(messages.slice(0, 1), said)
  wishFor(messages, said)
  const changed = wishFor(messages, { ...said, fox: 'It has gone' })
  expect(changed).toEqual({ request: ' It ran It lay It has gone', read: ['fox'] })
  // Nobody has asked for the cow.
  expect(wishFor(messages, { ...said, cow: 'It came' }).read).toEqual([])
})

test('a conversation stays known, however much is tried that nobody has said in it', () => {
  const said = { ant: 'It dug', bee: 'It flew' }
  wishFor(messagesOf('ant'), said)
  for (let count = 0; count < 99; count++) {
    const [first, next] = messagesOf('ant', `bee ${count}`)
    wishFor([first!, { ...next!, messageId: '' }], said)
  }
  expect(wishFor(messagesOf('ant', 'bee'), said).read).toEqual(['bee'])
})
