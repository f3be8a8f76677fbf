import { randomUUID } from 'node:crypto'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'

import { afterAll, beforeAll, expect, test } from 'vitest'

import { openAreas } from '../../areas.ts'
import type { Brief } from '../../runs/brief.ts'
import { storytellerScriptOf } from '../../samples/presenters.ts'

const STORIES = {
  cat: 'The bakery had a cat called Muffin. She slept in the flour every night. One morning she was white from nose to tail. The postman thought that he had seen a ghost.',
  cake: 'My first wedding cake had five floors. I carried it down the stairs on a rainy Saturday. The top floor slid off and landed on the organist. He played on with cream on his glasses.',
  oven: 'In the winter of the big snow the oven broke. We baked four hundred rolls on the stoves of our neighbours. Every kitchen in the street smelled of poppy seeds. Nobody had to go without breakfast.',
  goose:
    'A goose once walked in through the back door. She ate the sample of our new rye bread. Then she came back with her whole family. Since then the rye bread has a goose on its label.',
  piano:
    'My grandfather hid his recipes in the piano. We only found them when the tuner complained. Between the strings there were sixty pages in pencil. The tuner got a free loaf for the rest of his life.',
}
const SCRIPT = storytellerScriptOf(Object.values(STORIES))
const SHAPES = { '9:16': 'upright', '16:9': 'wide', '1:1': 'square' }

let dataFolder: string
let areas: Awaited<ReturnType<typeof openAreas>>

beforeAll(async () => {
  dataFolder = await mkdtemp(join(tmpdir(), 'kavrix-wishes-'))
  const log = (): void => {}
  areas = await openAreas({ dataFolder, speed: 0, hasControl: false, now: Date.now, log })
})
afterAll(async () => {
  await areas.jobs.stop()
  await areas.store.flush()
  await rm(dataFolder, { recursive: true, force: true, maxRetries: 10 })
})

/** "cat+goose square": the stories that each clip of a plan tells, and its shape */
function clipsTold({ results = [] }: Brief): string[] {
  return results.map(({ story, aspect }) => {
    const said = (story?.sentences ?? []).map(({ text }) => text)
    const names = Object.entries(STORIES).flatMap(([name, text]) =>
      said.some((sentence) => text.includes(sentence)) ? name : [],
    )
    return `${names.join('+')} ${SHAPES[aspect]}`
  })
}

/** A conversation about the film */
function openChat() {
  const { conversations, credits, drawn, runs, turns } = areas
  const userId = randomUUID()
  credits.setBalance(userId, 1_000, 0)
  const file = { userId, fileName: 'bakers.mp4', sizeBytes: 1, contentType: 'video/mp4' }
  const look = { title: 'Bakers', script: SCRIPT, width: 1_920, height: 1_080 }
  const { mediaId } = drawn.add(file, look)
  const { conversationId } = conversations.add(userId)
  const conversation = () => conversations.get(conversationId)!
  const media = { type: 'media' as const, mediaIds: [mediaId] }
  conversations.say(conversationId, { role: 'USER', parts: [media] })
  const say = async (text: string) => {
    const parts = [{ type: 'text' as const, text }]
    const message = { clientMessageId: randomUUID(), parts, language: 'en', wantsReply: true }
    const { body } = turns.take(conversation(), message).answer
    await Array.fromAsync(body as AsyncIterable<Uint8Array>)
    const answer = conversation().messages.at(-1)!.parts
    const told = answer.map((part) => (part.type === 'text' ? part.text : '')).join('')
    return { told, plan: answer.find((part) => part.type === 'brief')?.brief }
  }
  const make = async (text: string): Promise<void> => {
    const { plan } = await say(text)
    const { runId } = runs.start(conversation(), plan!)
    conversations.say(conversationId, { role: 'ASSISTANT', parts: [{ type: 'run', runId }] })
    while (conversation().activeRunId) await sleep(20)
  }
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
