import { randomUUID } from 'node:crypto'

import { afterAll, beforeAll, expect, test } from 'vitest'

import type { Brief } from '../../runs/brief.ts'
import { BAKERS_STORIES, openBakersChat } from '../../testing/bakers-chat.ts'
import { type Areas, openOwnAreas } from '../../testing/own-areas.ts'

const SHAPES = { '9:16': 'upright', '16:9': 'wide', '1:1': 'square' }

let areas: Areas
let close: () => Promise<void>
beforeAll(async () => {
  ;({ areas, close } = await openOwnAreas())
})
afterAll(() => close())

/** "cat+goose square": the stories that each clip of a plan tells, and its shape */
function clipsTold({ results = [] }: Brief): string[] {
  return results.map(({ story, aspect }) => {
    const said = (story?.sentences ?? []).map(({ text }) => text)
    const names = Object.entries(BAKERS_STORIES).flatMap(([name, text]) =>
      said.some((sentence) => text.includes(sentence)) ? name : [],
    )
    return `${names.join('+')} ${SHAPES[aspect]}`
  })
}

/** A conversation about the film */
function openChat() {
  const chat = openBakersChat(areas, randomUUID())
  const say = async (text: string) => {
    const answer = await chat.say(text)
    const told = answer.map((part) => (part.type === 'text' ? part.text : '')).join('')
    return { told, plan: answer.find((part) => part.type === 'brief')?.brief }
  }
  const make = async (text: string): Promise<void> => chat.carryOut((await say(text)).plan!)
  return { say, make }
}

test.each([
  {
    text: 'One film that joins the cat and the goose, and besides that a clip about the piano. Please make it all square.',
    clips: ['cat+goose square', 'piano square'],
  },
  {
    text: 'cat, cake, oven, goose. 1-2 upright, 3-4 wide. each under 15 seconds',
    clips: ['cat upright', 'cake upright', 'oven wide', 'goose wide'],
  },
  {
    there: 'the cat and the cake',
    text: "The cake one can go for now, please take it out. In its place I'd like something with the oven, and one more with a goose in it.",
    clips: ['goose upright', 'oven upright'],
    gone: 1,
  },
  {
    there: 'the cat and the cake',
    text: 'cat + cake together as one, and the goose',
    clips: ['cat+cake upright', 'goose upright'],
  },
  {
    there: 'the cat and the cake',
    text: 'Please take the cake out, my sister hates it. It would be lovely to see the goose, and everything should be wide for our window.',
    clips: ['cat wide', 'goose wide'],
    gone: 1,
  },
  {
    there: 'the cat, the cake and the piano',
    text: 'The cake one scares my mother, something with the goose there please. The rest wide.',
    clips: ['cat wide', 'piano wide', 'goose upright'],
    gone: 1,
  },
  {
    there: 'the cat and the cake',
    text: 'Lovely! The cake wide, please. The upright ones are great for my mother, way better than the old film.',
    clips: ['cake wide'],
  },
  {
    there: 'the cat and the cake',
    text: "Now my aunt wants in: the goose at the back door, and the oven. Same upright thing. I thought about the hidden recipes too but no, leave that, they're still a bit sore about it",
    clips: ['goose upright', 'oven upright'],
  },
])('$text', async ({ there, text, clips, gone = 0 }) => {
  const { say, make } = openChat()
  if (there) await make(there)
  const { told, plan } = await say(text)
  expect(plan && clipsTold(plan)).toEqual(clips)
  expect(plan?.clips?.filter(({ becomes }) => becomes === 'replaced') ?? []).toHaveLength(gone)
  expect(told).not.toMatch(/not sure|Changed/)
})

test('a clip that stays in its shape keeps it where all others change theirs', async () => {
  const { say, make } = openChat()
  await make('the cat and the cake')
  await make('the cat wide and the cake wide')
  const { plan } = await say('all of them upright, only the cake stays wide')
  expect(plan?.clips?.filter(({ becomes }) => becomes === 'replaced')).toHaveLength(1)
})
