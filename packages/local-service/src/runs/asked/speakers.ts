import { spokenSentencesOf, storiesOf } from '../../choosing/index.ts'
import { stemOf } from '../../english/words.ts'
import { type HeardVideo, wordsIn } from '../../media/heard-video.ts'
import type { AskedTopic } from '../../requests/index.ts'

/** So many sentences greet, and so many take leave. */
const EDGE = 3
const MYSELF = /\b(?:I['’]m|I am|name is|name['’]s)$/i

/** What stands before a name in a sentence; with a capital, a word in its middle is one. */
function beforeName(sentence: string, { stems }: AskedTopic): string | undefined {
  const words = sentence.split(' ')
  const at = words.findIndex(
    (word, place) =>
      place > 0 && /^\p{Lu}/u.test(word) && stems.includes(stemOf(word.replace(/\P{L}+$/u, ''))),
  )
  return at < 0 ? undefined : words.slice(0, at).join(' ')
}

/**
 * Whether a topic is only whoever speaks, as every moment is theirs: they say their name at the
 * start, or it is said where they are introduced and thanked, and nowhere else.
 */
export const isSpeaker = (topic: AskedTopic, videos: HeardVideo[]): boolean =>
  // "Desmond and the boat" are told by the boat.
  topic.stems.every((stem) => speaksAs({ ...topic, stems: [stem] }, videos))

const speaksAs = (topic: AskedTopic, videos: HeardVideo[]): boolean =>
  videos.some((video) => {
    const sentences = spokenSentencesOf(wordsIn(video), topic)
    const edges = [...sentences.slice(0, EDGE), ...sentences.slice(-EDGE)]
    const introduced = edges.flatMap(({ text }) => beforeName(text, topic) ?? [])
    const isOnlyThere = sentences.every((each) => each.topical.length === 0 || edges.includes(each))
    return (
      sentences.length > 2 * EDGE &&
      (introduced.some((words) => MYSELF.test(words)) || (introduced.length > 0 && isOnlyThere))
    )
  })

/** "Good evening, I'm Tobias's grandmother, Hannelore", "So, I'm the husband" */
const INTRODUCTION =
  /\b(?:I['’]m|I am|[Mm]y name(?:['’]s| is)|it['’]s me,) (?:(?<name>\p{Lu}\p{L}+)(?=[,.]| and\b|$)|\p{Lu}\p{L}+['’]s \p{L}+, (?<named>\p{Lu}\p{L}+)|(?<role>the \p{L}+)(?=,))/u

/** Who speaks in the films, one after the other, by the names that they say as they begin */
export const speakersIn = (videos: HeardVideo[]): string[] => [
  ...new Set(
    videos.flatMap((video) => {
      const sentences = spokenSentencesOf(wordsIn(video))
      return storiesOf(sentences).flatMap(({ first }) => {
        const opening = sentences.slice(first, first + EDGE).map(({ text }) => text)
        const { name, named, role } = INTRODUCTION.exec(opening.join(' '))?.groups ?? {}
        return name ?? named ?? role ?? []
      })
    }),
  ),
]
