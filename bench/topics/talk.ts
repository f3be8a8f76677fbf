import { readFile } from 'node:fs/promises'
import { join } from 'node:path'

import type { Script } from '../../packages/local-service/src/drawing/script.ts'
import { timedWordsOf } from '../../packages/local-service/src/media/speech.ts'
import type { Film } from '../clip-messages/film.ts'

/** What somebody would type to get a part of a talk, and what is said only there */
type Topic = { phrase: string; says: RegExp }

export type Talk = Film & { topics: Topic[] }

const ASKER = /^Q: /
const [PAUSE_MS, PAUSE_OF_CHAPTER_MS] = [500, 1_200]

/** A paragraph is said in one go, and behind an empty line something else begins. */
function scriptIn(text: string): Script {
  let endMs = 0
  return text.split('\n').flatMap((paragraph) => {
    if (!paragraph) {
      endMs += PAUSE_OF_CHAPTER_MS
      return []
    }
    const startMs = endMs
    const said = timedWordsOf(paragraph.replace(ASKER, ''), startMs)
    const words = ASKER.test(paragraph)
      ? said.map((word) => ({ ...word, isOfAsker: true as const }))
      : said
    endMs = words.at(-1)!.end + PAUSE_MS
    return { shot: { setting: 'studio', people: ['ines'] }, speaker: 'ines', startMs, endMs, words }
  })
}

export async function readTalk(folder: string, name: string): Promise<Talk> {
  const read = (ending: string) => readFile(join(folder, `${name}.${ending}`), 'utf8')
  const [text, topics] = await Promise.all(['txt', 'topics'].map(read))
  return {
    name: `${name}.txt`,
    title: name,
    script: scriptIn(text!.trimEnd()),
    lines: [],
    topics: topics!
      .trimEnd()
      .split('\n')
      .map((line) => {
        const [phrase = ''] = line.split(' | ', 1)
        return { phrase, says: new RegExp(line.slice(phrase.length + 3)) }
      }),
  }
}
