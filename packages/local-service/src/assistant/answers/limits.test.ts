import { expect, test } from 'vitest'

import { converse, planIn } from './testing/bread-talk.ts'

test.each([
  [
    '3 clips and a summary',
    /^1 summary of the strongest moments, one after the other, .*; 3 clips of/,
    /^I'll/,
  ],
  ['every story where something goes wrong', /^1 clip where something/, /^I'll/],
  ['3 clips, as funny as the first film', /^3 clips of/, /can't judge “as funny/],
  ['4 clips, one of them about the dog', /strongest moments, one of them about the dog,/, /^I'll/],
  [
    '2 versions of it, one of 15 seconds and one of 2 minutes',
    /^2 clips .*, one of them about 15 seconds long, one of them about 2 minutes long/,
    /^I'll/,
  ],
  ['One 5 minute clip about bread', /^1 clip about bread/, /three minutes long at most/],
  [
    '5 clips. One with the dog, the other four you can choose',
    /one of them about the dog/,
    /^I'll/,
  ],
  ['A 20 second teaser and 2 clips about bread', /^1 teaser of .*; 2 clips about bread/, /^I'll/],
  ['A summary, and put a moustache on him', /^1 summary/, /beyond me: “/],
  ['5 vertical clips and 1 horizontal one', /^6 clips.*, one of them horizontal, 9:16$/, /^I'll/],
  ['4 clips, 2 wide and 2 square', /^4 clips.*, 2 of them horizontal, 2 of them square/, /^I'll/],
  ['Quiero 4 clips de un minuto sin política', /^4 clips/, /I only read English/],
])('"%s" leads to a plan that says what is not in it', (request, plan, remark) => {
  const reply = converse([request])
  expect(planIn(reply)).toMatch(plan)
  expect(reply.text).toMatch(remark)
})

test.each(['blur his face in every shot', 'make his hair look darker'])(
  '"%s" is told to be beyond the assistant, though other words of it name what every clip has',
  (wish) => expect(converse([`2 clips about bread, ${wish}`]).text).toMatch(/beyond me: “/),
)

test('what a plan does is not called beyond the assistant', () => {
  const { text } = converse(["3 clips but nobody dies please, it's for my mum"])
  expect(text).not.toMatch(/beyond me/)
  expect(converse(['2 clips', 'start', 'one more like the first']).text).not.toMatch(/beyond me/)
})

test('who names a look and takes the fast way is told that it has none', () => {
  const { text } = converse(['Edit my whole video with bold captions'])
  expect(text).toMatch(/“bold” look comes with the professional way/)
})
