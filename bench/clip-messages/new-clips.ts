/*
 * Turns wanted clips that are made of no existing one into entries of a plan. Topics are given out
 * before stories, because a clip still without a story is how an unnamed one is recognised.
 */
import { readingOf, topicPhraseOf } from '../../packages/local-service/src/requests/index.ts'
import type { Chat } from './chat.ts'
import type { WantedClip } from './notation.ts'
import { type Entry, lastingOf, resultShowing } from './result.ts'

/** What a message asks for, as its plan names that */
function topicsIn(text: string, { there }: Chat): string[] {
  const state = there.length > 0 ? 'made' : 'none'
  const { passages } = readingOf(text, { state, form: 'clips', count: there.length })
  return passages.filter(({ mark }) => mark === 'wanted').map((each) => topicPhraseOf(each.text))
}

/** Gives clips that may show anything the first stories that nobody has named. */
function withStories(wanted: WantedClip[], { film, there }: Chat): WantedClip[] {
  const known = new Set([...there, ...wanted].map(({ story }) => story))
  // With stories 1 to 4, 2 being there and 1 wanted, the unnamed clips get 3 and then 4.
  const left = new Set(film.lines.map(({ story }) => story)).difference(known).values()
  return wanted.map((want) => ({ ...want, story: want.story ?? left.next().value }))
}

function withTopics(wanted: WantedClip[], text: string, chat: Chat): WantedClip[] {
  const topics = topicsIn(text, chat)
  const named = wanted.filter(({ story }) => story !== undefined)
  // Topics are matched to clips by position, so with unequal counts none is given.
  if (topics.length !== named.length) return wanted
  // For an unnamed clip the index is -1, which finds no topic.
  return wanted.map((want) => ({ ...want, topic: want.topic ?? topics[named.indexOf(want)] }))
}

export function newEntries(added: WantedClip[], text: string, chat: Chat): Entry[] {
  const { film, there } = chat
  return withStories(withTopics(added, text, chat), chat).map((want) => {
    const { story, topic, lines, aspect = there[0]?.aspect ?? '9:16' } = want
    // Told lines go before the story, so such a clip may reach across stories.
    const shown = film.lines.filter((line) =>
      lines ? lines.includes(line.number) : line.story === story,
    )
    const result = resultShowing(shown, { aspect, topic }, chat)
    return { clip: { becomes: 'new', aspect, lasting: lastingOf(want, result) }, result }
  })
}
