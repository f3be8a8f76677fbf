import { readdirSync, readFileSync } from 'node:fs'

import { expect, test } from 'vitest'

import type { Brief } from '../../runs/brief.ts'
import { REPLIES } from '../replies.ts'
import { converse, planIn } from './testing/bread-talk.ts'

test('who leaves an open question to the assistant gets what it recommends', () => {
  expect(planIn(converse(['Find the best clips about bread', 'you decide']))).toBe(
    '1 clip about bread, 9:16',
  )
})

test('what every clip gets is told once, and not again until a number is named', () => {
  const messages = ['Find the best clips', 'square, please']
  expect(converse(messages.slice(0, 1)).text).toMatch(/headline/)
  expect(converse(messages).text).toMatch(
    /^Noted: clips of the strongest moments, square\. How many/,
  )
})

/** What leads to each question of the assistant. */
const LEADS: Record<keyof typeof REPLIES.questions, string> = {
  goal: 'Here is my video',
  count: 'Find the best clips',
  color: 'Make 2 clips about bread, let me choose the caption colour',
}

const LOCALES = new URL('../../../../../app/renderer/locales/', import.meta.url)
const colorRepliesOf = (color: string): string[] =>
  readdirSync(LOCALES).map((language) => {
    const file = readFileSync(new URL(`${language}/assistant.json`, LOCALES), 'utf8')
    const { choices } = JSON.parse(file) as { choices: { custom_color: { reply: string } } }
    return choices.custom_color.reply.replace('{{hex}}', color)
  })

test.each(Object.entries(LEADS))(
  'every button of the question about the %s is understood',
  (name, lead) => {
    const { card } = converse([lead])
    expect(card?.type).toBe('choices')
    const { options } = card as { options: { reply: string; color?: string }[] }
    const usual = REPLIES.questions[name as keyof typeof LEADS].options
    if (name !== 'count') expect(options).toEqual(usual)
    for (const { reply, color } of options) {
      for (const text of color ? [reply, ...colorRepliesOf(color)] : [reply]) {
        const { text: said, card: next } = converse([lead, text])
        expect([text, said]).toEqual([
          text,
          expect.not.stringMatching(/beyond me|not sure|already|same plan/),
        ])
        expect([text, next?.type === 'choices' && next.options]).not.toEqual([text, options])
        const { brief } = (next?.type === 'brief' ? next : {}) as { brief?: Brief }
        if (color)
          expect([brief?.style, planIn({ text: said, card: next })]).toEqual([
            { colors: [color] },
            '2 clips about bread, 9:16',
          ])
      }
    }
  },
)
