import { expect, test } from 'vitest'

import { foretold, openChat } from './testing/bread-talk.ts'

test('a clip is called something else at once, and one click undoes it', () => {
  const chat = openChat()
  for (const text of ['1 clip about bread', 'start', 'call it “Salt”']) chat.hear(text)
  const { titles, ways, card } = chat.latest()
  expect([titles, card]).toEqual([[{ projectId: 'clip', title: 'Salt', isNamed: true }], undefined])
  expect(chat.hear(ways![0]!.reply).titles).toEqual([{ projectId: 'clip', title: 'Bread' }])
})

test('a name in an order is that of the clip that it makes', async () => {
  const named = await foretold(['1 clip about bread, call it “Salt”'])
  const results = named.card?.type === 'brief' ? named.card.brief.results : []
  expect(results).toMatchObject([{ title: 'Salt', isNamed: true }])
})

test('a name for a clip of an open plan changes nothing else of that', async () => {
  const chat = openChat()
  chat.hear('1 clip about bread')
  await chat.foretell()
  const { card } = chat.hear('call it “Salt”')
  const results = card?.type === 'brief' ? card.brief.results : []
  expect(results).toMatchObject([{ title: 'Salt', isNamed: true }])
})

test('who wants something else as a title is told how to give one', () => {
  const chat = openChat()
  for (const text of ['1 clip about bread', 'start', 'call it something else']) chat.hear(text)
  expect(chat.latest()).toMatchObject({
    text: expect.stringMatching(/^Write “call clip 1”/),
    titles: [],
  })
})
