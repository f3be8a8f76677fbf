import { expect, test } from 'vitest'

import { createEventStreamParser, type EventStreamMessage } from './event-stream-parser.ts'

function parsed(pieces: string[], lastEventId?: string) {
  const messages: EventStreamMessage[] = []
  const parser = createEventStreamParser((message) => messages.push(message), lastEventId)
  for (const piece of pieces) parser.push(piece)
  return { messages, parser }
}

const STREAM = [
  ': a comment\r\n',
  'retry: 5\r\nunknown: field\r\n',
  'data: a\r\ndata:b\r\n\r\n',
  'id: 7\revent: media.updated\rdata:  two blanks: one stays\r\r',
  'id: 8\n\n',
  'data\n\n',
  'id: bad\0id\nevent: late\ndata: x\n\n',
  'event: no data\n\n',
].join('')

const MESSAGES = [
  { event: 'message', data: 'a\nb' },
  { id: '7', event: 'media.updated', data: ' two blanks: one stays' },
  { id: '8', event: 'message', data: '' },
  { id: '8', event: 'late', data: 'x' },
]

test('reads the same events however the text is cut', () => {
  expect(parsed([STREAM]).messages).toEqual(MESSAGES)
  expect(parsed([...STREAM]).messages).toEqual(MESSAGES)
  for (let cut = 1; cut < STREAM.length; cut += 1) {
    expect(parsed([STREAM.slice(0, cut), STREAM.slice(cut)]).messages).toEqual(MESSAGES)
  }
})

test('an event cut off by a break leaves nothing behind, not even its id', () => {
  const { messages, parser } = parsed(['id: 1\ndata: whole\n\nid: 2\nevent: half\ndata: ha'], '0')
  expect(parser.lastEventId()).toBe('1')
  parser.discardPartialEvent()
  parser.push('data: next\n\n')
  expect(messages.slice(1)).toEqual([{ id: '1', event: 'message', data: 'next' }])
})
