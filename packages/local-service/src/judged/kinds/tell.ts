import { randomUUID } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { text as textOf } from 'node:stream/consumers'

import { type Script, scriptOf } from '../../drawing/script.ts'
import { openOwnAreas } from '../../testing/own-areas.ts'

/**
 * `npx node packages/local-service/src/judged/kinds/tell.ts` tells how many orders of stories of a kind lead to right ones.
 * `aside.txt` holds films from which nothing has learnt: whoever changes how kinds are told doesn't read in it.
 */
type Film = { title: string; script: Script; storyOf: number[]; marks: string[] }

/** How many of a kind people order, and in which words. Each story is marked with the letters of the kinds that it is. */
const ORDERS: [kind: string, count: number, messages: string[]][] = [
  ['F', 3, ['three funny clips please', '3 short clips, the most entertaining ones']],
  ['S', 1, ['something sad, one clip', 'one clip that makes people cry']],
  ['T', 2, ['two touching clips', '2 clips that go to the heart']],
  ['U', 2, ['two clips with the best tips', '2 clips people can learn something from']],
  ['E', 2, ['two clips with action', '2 clips, the most dramatic moments']],
  ['M', 2, ['2 clips pls, stuff that went wrong', 'the two biggest fails']],
  ['B', 1, ['one clip about how it all began', 'one clip, how they got started']],
  ['C', 1, ['one clip, a customer story', 'a clip about one of the customers']],
  ['$', 1, ['one clip about money', 'a clip about what it costs']],
]
const BETWEEN_STORIES_MS = 1_100

function filmOf(text: string): Film {
  const [title = '', ...lines] = text.trim().split('\n')
  const stories = lines
    .join('\n')
    .split('\n\n')
    .map((story) => story.split('\n'))
  const told = stories.flatMap(([, ...own], story) =>
    own.map((says, at) => ({
      story,
      shot: {
        setting: 'studio' as const,
        people: ['ines' as const],
        says,
        ...(at === own.length - 1 && { pauseMs: BETWEEN_STORIES_MS }),
      },
    })),
  )
  return {
    title,
    script: scriptOf(told.map(({ shot }) => shot)),
    storyOf: told.map(({ story }) => story),
    marks: stories.map(([marks]) => marks!),
  }
}

const films = readFileSync(new URL('aside.txt', import.meta.url), 'utf8')
  .split('== ')
  .slice(1)
  .map(filmOf)
const { areas, close } = await openOwnAreas(console.error)

/** The marks of the stories that the first plan for a message shows */
async function marksPlanned(film: Film, mediaId: string, userId: string, text: string) {
  const { conversationId } = areas.conversations.add(userId)
  const { answer } = areas.turns.take(areas.conversations.find(userId, conversationId), {
    clientMessageId: randomUUID(),
    parts: [
      { type: 'media', mediaIds: [mediaId] },
      { type: 'text', text },
    ],
    language: 'en',
    wantsReply: true,
  })
  // The plan is there once all of the answer is.
  if (answer.body && typeof answer.body !== 'string') await textOf(answer.body)
  const reply = areas.conversations.find(userId, conversationId).messages.at(-1)!
  const { results = [] } =
    reply.parts.flatMap((part) => (part.type === 'brief' ? part.brief : []))[0] ?? {}
  return results.map(({ parts: [part] }) => {
    const at = film.script.findLastIndex(({ startMs }) => startMs <= part!.startMs + 100)
    return film.marks[film.storyOf[at]!]!
  })
}

const sums = new Map<string, { right: number; orders: number }>()
for (const film of films) {
  const userId = randomUUID()
  areas.credits.setBalance(userId, 50_000, 0)
  const file = { fileName: 'film.mp4', sizeBytes: 1e8, contentType: 'video/mp4', userId }
  const shown = { title: film.title, script: film.script, width: 1920, height: 1080 }
  const { mediaId } = areas.drawn.add(file, shown)
  for (const [kind, count, messages] of ORDERS) {
    if (film.marks.filter((marks) => marks.includes(kind)).length < count) continue
    for (const message of messages) {
      const marks = await marksPlanned(film, mediaId, userId, message)
      const isRight = marks.length === count && marks.every((own) => own.includes(kind))
      const { right, orders } = sums.get(message) ?? { right: 0, orders: 0 }
      sums.set(message, { right: right + Number(isRight), orders: orders + 1 })
    }
  }
}
for (const [message, { right, orders }] of sums) console.log(`${right} of ${orders}: ${message}`)
const all = [...sums.values()]
const sumOf = (key: 'right' | 'orders'): number => all.reduce((sum, each) => sum + each[key], 0)
console.log(`${sumOf('right')} of ${sumOf('orders')} orders lead to right stories`)
await close()
process.exit()
