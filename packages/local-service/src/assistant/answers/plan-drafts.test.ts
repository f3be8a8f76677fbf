import { expect, test } from 'vitest'

import type { Taken } from '../../runs/record/taken.ts'
import type { Reply } from './reply.ts'
import { converse, foretold, openChat, planIn, SOURCE, WORDS } from './testing/bread-talk.ts'

test('once a video has been heard, a plan promises only what is in it', async () => {
  const asked = (request: string) => foretold(['2 clips', 'start', request])
  expect(planIn(await asked('2 clips about bread'))).toMatch(/^2 more clips about bread, 9:16/)
  const { card, text } = await asked('2 clips about the christmas story')
  expect([card, text]).toEqual([undefined, expect.stringMatching(/^I can't find “the christmas/)])
  expect((await asked('2 clips without the oven')).text).toMatch(/^I found no moment/)
})

test('who names nothing else than what nobody talks about is sold nothing else either', async () => {
  const chat = openChat()
  chat.hear('a clip about dragons')
  await chat.foretell()
  expect(chat.hear('fine, but make it shorter')).toMatchObject({
    text: expect.stringMatching(/What else could it be about/),
    card: undefined,
  })
  expect(planIn(chat.hear('then just the best 2'))).toMatch(/^2 clips of the strongest/)
})

test('what nobody talks about is forgotten with the next wish', async () => {
  const chat = openChat()
  ;['2 clips', 'start', 'one about dragons'].forEach(chat.hear)
  await chat.foretell()
  expect(planIn(chat.hear('and another one about bread'))).toBe('1 more clip about bread, 9:16')
})

test('more clips are planned only as far as there are other moments', async () => {
  const messages = ['2 clips about bread', 'start', '3 more clips']
  const shownTo = (endMs: number): Taken[] => [{ mediaId: 'talk', startMs: 0, endMs }]
  const all = await foretold(messages, shownTo(SOURCE.durationMs!))
  expect([all.card, all.text]).toEqual([undefined, expect.stringMatching(/no other moment/)])
  const few = await foretold(messages, shownTo(WORDS.at(-1)!.end - 7_000))
  expect(few.text).toMatch(/^That's \d of 3: /)
})

test('after a run that was cancelled, more clips are others than those that it had made', () => {
  const taken = [{ mediaId: 'talk', startMs: 0, endMs: 7_000 }]
  const messages = ['2 clips', 'start and cancel', '2 more']
  expect(planIn(converse(messages, taken))).toMatch(/^\d more clips?/)
})

test('what nobody names is offered by what comes closest, and a passage that is chosen is the clip', async () => {
  const around = { mediaId: 'talk', startMs: WORDS[0]!.start, endMs: WORDS[20]!.end }
  const quote = 'We bake bread number 1 in the old oven.'
  const passages = [{ ...around, quote, likeness: 2, around }]
  const answerTo = async (choice: number): Promise<Reply> => {
    const chat = openChat()
    ;['2 clips', 'start', '2 clips about dragons'].forEach(chat.hear)
    const { text, card } = await chat.foretell(passages)
    expect(text).toBe("I'm not sure which part you mean by “dragons”. Is it one of these?")
    const { options } = card as { options: { label: string; reply: string }[] }
    expect(options.map(({ label }) => label)).toEqual([`“${quote}”`, 'None of these'])
    return chat.hear(options[choice]!.reply)
  }
  expect(planIn(await answerTo(0))).toMatch(/^1 clip from 0:00 to 0:\d\d, 9:16$/)
  expect((await answerTo(1)).text).toBe('What else could it be about?')

  const more = await foretold(['2 clips', 'start', '1 more clip about dragons'], [around], passages)
  expect(more.card).toBeUndefined()
})

test('whoever agrees to a plan is shown that one, with all that it has told', async () => {
  const chat = openChat()
  chat.hear('2 clips about bread')
  const told = await chat.foretell()
  expect(told.card).toMatchObject({ brief: { results: [{}, {}] } })
  expect(chat.hear('Yes, go ahead').card).toEqual(told.card)
})
