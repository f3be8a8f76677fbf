import { expect, test } from 'vitest'

import { REPLIES } from '../replies.ts'
import { converse, openChat, planIn } from './testing/bread-talk.ts'

test.each([
  [['Edit it, fast', 'take out the part about robots'], /can't take robots out of a whole video/],
  [['Edit it, fast', 'start', 'take out the part about robots'], /can't take robots out/],
  [['2 clips', 'add some music'], /^I add no music/],
  [['2 clips', 'What does it cost?'], /costs 20 credits/],
  [['2 clips', 'what can you do'], /^I can cut clips/],
  [['2 clips', 'start', 'can I get my money back'], /^You paid 30 .* don't come back/],
  [
    ['2 clips', 'start', 'the second one is broken, refund please'],
    /^You paid 30 .* don't come back/,
  ],
  [['2 clips', 'start', "I'd like the first one out tonight at eight"], /pick its day and time/],
  [['2 clips', 'How much will 5 clips cost'], /^5 clips would cost 50 credits/],
  [['2 clips', 'Can you blur the price list behind her?'], /beyond me: “/],
  [['2 clips', 'thanks a million, these are great!!'], /^You're welcome/],
  [['2 clips', 'can you put our logo in it?'], /^For your logo/],
  [['2 clips', 'with big white captions'], /^Captions come .* under Captions\.$/],
  [['2 clips', 'with german captions'], /I translate no captions/],
  [['2 clips', 'thanks, lovely'], /^You're welcome/],
  [['2 clips', 'no music, please'], /^I add no music/],
  [['2 clips', "ok i'll have a look tomorrow, good night"], /^All right/],
  [['2 clips', 'start', 'have a nice weekend!'], /^(?:All right|Glad)/],
  [['2 clips', 'start', 'love it!! my wife laughed so hard'], /^Glad you like it/],
  [['2 clips', 'start', "no more clips please, that's enough"], /^All right, I make nothing/],
  [['2 clips', 'start', "I don't need any more clips, thanks"], /^All right, I make nothing/],
  [['2 clips', 'start', 'thank you, have a nice evening'], /^You're welcome/],
  [['2 clips', 'start', 'yes'], /^It's finished/],
  [['2 clips', 'start', 'can you post it to TikTok'], /press Share/],
  [['1 clip', 'start', 'clip 9 is too long'], /not sure what to do with “clip 9”/],
  [['2 clips', 'use my brand'], /^For your logo/],
  [['5 clips', 'start', '2 of them are great, thanks'], /^You're welcome/],
  [['5 clips', 'start', 'posted two of them already, thank you'], /^You're welcome/],
  [['2 clips', 'start', 'the first is my favourite'], /^Glad you like it/],
  [['2 clips', 'can you post them straight to my instagram?'], /Share/],
  [['2 clips', 'less text on screen please'], /^Captions come .* under Captions/],
  [['2 clips', 'Could you use my photo as the cover?'], /beyond me/],
  [
    ['About «Bread» (project clip, version 1):\nmake this clip five seconds longer'],
    /can't do that from here/,
  ],
  [
    ['About «Bread» (project clip, version 1):\nmake the headline bigger'],
    /can't do that from here/,
  ],
])('%j offers nothing for credits', (messages, text) => {
  const { card, text: said } = converse(messages)
  expect(card).toBeUndefined()
  expect(said).toMatch(text)
})

test('what is done at once has a button that undoes it, and so has that', () => {
  const chat = openChat()
  const clipsAfter = (text: string): string[] | undefined => {
    const { card } = chat.hear(text)
    return card?.type === 'projects' ? card.clips : undefined
  }
  chat.hear('1 clip about bread')
  chat.hear('start')
  expect(clipsAfter('delete it')).toEqual([])
  for (const clips of [['clip'], []]) {
    const [button] = chat.latest().ways!
    expect(clipsAfter(button!.reply)).toEqual(clips)
  }
})

test.each([
  ['2 clips', 'what does it cost?'],
  ['2 clips', 'thanks'],
  ['2 clips', 'asdf'],
  ['2 clips', 'make it 3'],
  ['Find the best clips', 'what can you do?'],
  ['2 clips', 'start', 'another headline'],
])('who writes the same twice after %j is not answered in the same words', (...messages) => {
  const { text } = converse(messages)
  expect(converse([...messages, messages.at(-1)!]).text).not.toBe(text)
})

test('whoever only talks after a question about the film is answered, and asked nothing', () => {
  const asked = 'What did we say about Brexit in this one?'
  const nothing = { card: undefined, ways: undefined }
  const [thanked, told] = ['ty', 'I will tell my sister'].map((text) => converse([asked, text]))
  expect(thanked).toMatchObject({ text: expect.stringMatching(/welcome/), ...nothing })
  expect(told).toMatchObject({ text: REPLIES.fine, ...nothing })
})

test('a question about the film orders nothing, and what nobody says is forgotten with it', () => {
  const asked = ['What did we say about Brexit in this one?']
  expect(planIn(converse([...asked, 'good. 3 clips then']))).toBe(
    '3 clips of the strongest moments, 9:16',
  )
})

test.each([
  ['it ends too early', /under Adjust/],
  ['another headline', /under Hook/],
  ['the subtitles have a typo', /under Captions/],
  ['my head is cut off', /under Framing/],
])('who says "%s" of a result is told which tool does it', (message, tool) => {
  const { text, card } = converse(['1 clip about bread', 'start', message])
  expect([text, card]).toEqual([expect.stringMatching(tool), undefined])
})

test('whoever wants to keep the old version as well gets the same plan beside it', () => {
  const chat = openChat()
  const planAfter = (text: string) => {
    const { card, planned } = chat.hear(text)
    return { brief: card?.type === 'brief' ? card.brief : undefined, planned }
  }
  for (const text of ['1 clip', 'start']) chat.hear(text)
  const { brief } = planAfter('make it square')
  const [clip] = brief!.clips!
  expect(planAfter('please keep the old version as well')).toEqual({
    brief: { ...brief, clips: [{ ...clip, isBeside: true }] },
    planned: undefined,
  })
})
