import { expect, test } from 'vitest'

import { converse } from '../../judged/converse.ts'

test.each([
  [
    'the one with the hat in wide',
    'the second',
    '“The long way”, horizontal, in place of the one that you have',
  ],
  ['get rid of the boring one', 'the letter', undefined],
  [
    'swap one of them for a clip about cake',
    'the second',
    '1 new clip about cake, in place of “The long way”',
  ],
])('after “%s” the clips are there to choose from, and nothing is sold', (wish, name, plan) => {
  const made = ['4 clips', 'start', wish]
  const { text, card } = converse(made)
  expect(text).toMatch(/^Which ones do you mean\?/)
  const { options } = card as { options: { label: string; reply: string }[] }
  const reply = 'Number 2'
  expect(options[1]).toEqual({ label: '“The long way”', detail: reply, reply })
  expect(converse([...made, reply]).plan).toBe(plan)
  // Who names one need not press it.
  expect(converse([...made, name]).card?.type).toBe(plan ? 'brief' : 'projects')
})

test.each([
  ['the second, and drop the first', ['replaced', 'changed', 'kept', 'kept']],
  ['the second, and the last one can go', ['kept', 'changed', 'kept', 'replaced']],
  ['the second and the sea, but keep the letter', ['kept', 'changed', 'changed', 'kept']],
  ['only the second', ['kept', 'changed', 'kept', 'kept']],
  ['all of them', ['changed', 'changed', 'changed', 'changed']],
  ['no, forget it', undefined],
])(
  'asked which clip is to be wide, “%s” answers that, and orders all else that it says',
  (answer, ends) => {
    const { brief, card } = converse(['4 clips', 'start', 'the one with the hat in wide', answer])
    expect([brief?.clips?.map(({ becomes }) => becomes), card?.type]).toEqual([
      ends,
      ends && 'brief',
    ])
  },
)

test('what an answer orders beside is told with where it is done, and done to no clip', () => {
  const answer = '2 and 4, and make the music louder'
  const { text, brief } = converse(['4 clips', 'start', 'the one with the hat in wide', answer])
  expect(brief?.clips?.map(({ becomes }) => becomes)).toEqual([
    'kept',
    'changed',
    'kept',
    'changed',
  ])
  expect(text).toContain('For music, volume and noise, open the clip')
})

test('a shape that is ordered with an answer is that of the clip which it names', () => {
  const answer = '2 and 4 please, and make 3 square'
  const { plan } = converse(['4 clips', 'start', 'the one with the hat in wide', answer])
  expect(plan).toMatch(/^“The long way” and “The letter”, horizontal; “The sea”, square/)
})

test.each([
  ['6 clips', 'the last three: throw away, except the phone one'],
  ['3 clips', 'throw the first away, and the second and the third can go'],
  ['3 clips', 'then at least swap it'],
  ['6 clips', 'delete both of them'],
  ['5 clips', 'throw the others out'],
  ['3 clips', 'one of them is no good, give me a different one'],
  ['4 clips', 'swap one of them for something about cake'],
])('of %s, “%s” changes none before it is known which', (made, wish) => {
  const { text, card } = converse([made, 'start', wish])
  expect([text, card?.type]).toEqual([expect.stringMatching(/^Which ones/), 'choices'])
})

test('clips that are called alike are told apart by their shapes', () => {
  const { card } = converse([
    '2 clips',
    'start',
    'both wide as well',
    'start',
    'the odd one can go',
  ])
  const { options } = card as { options: { detail: string }[] }
  expect(options.map(({ detail }) => detail)).toContain('Number 3, horizontal')
})

test('who keeps some clips is asked whether the others go', () => {
  const made = ['4 clips', 'start', "I'd like to keep the letter and the sea"]
  const { options } = converse(made).card as { options: { reply: string }[] }
  const [only, all] = options.map(({ reply }) => converse([...made, reply]).card)
  expect([only, all]).toMatchObject([{ clips: ['result-2', 'result-3'] }, undefined])
})

test('a question about clips is answered by a name, and by no other order', () => {
  const made = ['6 clips', 'start', 'drop the sea', 'delete both of them']
  expect(converse([...made, 'bring it back']).card).toMatchObject({
    clips: [0, 1, 2, 3, 4, 5].map((at) => `result-${at}`),
  })
})
