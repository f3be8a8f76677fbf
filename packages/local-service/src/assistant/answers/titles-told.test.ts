import { expect, test } from 'vitest'

import type { Draft } from './reply.ts'
import { foretold, openChat } from './testing/bread-talk.ts'
import { withTitlesTold } from './titles-told.ts'

const NO_PROJECTS = { allOf: () => [] }

test('a clip is called something else at once, and one click undoes it', () => {
  const chat = openChat()
  for (const text of ['1 clip about bread', 'start', 'call it “Salt”']) chat.hear(text)
  const { titles, ways, card } = chat.latest()
  expect([titles, card]).toEqual([[{ projectId: 'clip', title: 'Salt' }], undefined])
  expect(chat.hear(ways![0]!.reply).titles).toEqual([{ projectId: 'clip', title: 'Bread' }])
})

test('a name in an order is that of the clip that it makes', async () => {
  const named = await foretold(['1 clip about bread, call it “Salt”'])
  const results = named.card?.type === 'brief' ? named.card.brief.results : []
  expect(results).toMatchObject([{ title: 'Salt', isNamed: true }])
})

test('a name is that of a clip in all its shapes, also where only what is said there tells which', () => {
  const resultOf = (title: string, text: string, aspect: string) => {
    const parts = [{ mediaId: 'film', startMs: text.length, endMs: 9_000 }]
    const sentence = { ...parts[0], text, isSaid: true }
    return { title, headline: '', score: null, aspect, parts, story: { sentences: [sentence] } }
  }
  const results = [
    resultOf('We left it open (1)', 'The meerkats came in by the tunnel.', '9:16'),
    resultOf('He was gone (1)', 'The sloth was in the crane.', '9:16'),
    resultOf('He was gone (2)', 'The sloth was in the crane.', '16:9'),
  ]
  const draft = { told: [], card: { type: 'brief', summary: '', brief: { results } } }
  const ofPlanned = [{ clip: 'the sloth one', name: 'Salt' }]
  const titled = { titles: [], ofUnknown: [], ofPlanned, isOnly: false }
  const { card } = withTitlesTold(draft as unknown as Draft, titled, { userId: 'sam' }, NO_PROJECTS)
  const titles = card?.type === 'brief' ? card.brief.results?.map(({ title }) => title) : []
  expect(titles).toEqual(['We left it open (1)', 'Salt', 'Salt'])
})

test('a name that fits no clip is none of a new one: somebody has to say whose it is', () => {
  const parts = [{ mediaId: 'film', startMs: 0, endMs: 9_000 }]
  const story = { sentences: [{ ...parts[0], text: 'A mouse lived in it.', isSaid: true }] }
  const results = [{ title: 'The mouse', parts, story }]
  const draft = { told: [], card: { type: 'brief', summary: '', brief: { results } } }
  const calledBy = (clip: string) => {
    const ofPlanned = [{ clip, name: 'Salt' }]
    const titled = { titles: [], ofUnknown: [], ofPlanned, isOnly: false }
    const there = { projectIds: ['sea'], titles: ['The sea'], shapes: [] }
    const turn = { userId: 'sam', results: there }
    const { card, ways } = withTitlesTold(draft as unknown as Draft, titled, turn, NO_PROJECTS)
    const title = card?.type === 'brief' && card.brief.results?.[0]?.title
    return [title, ways?.map(({ reply }) => reply)]
  }
  expect(calledBy('the couple')).toEqual(['The mouse', ['Call clip 1 “Salt”']])
  expect(calledBy('the mouse one')).toEqual(['Salt', undefined])
  expect(calledBy('it')).toEqual(['Salt', undefined])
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
