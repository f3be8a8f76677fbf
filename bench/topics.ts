/**
 * For how many topics the assistant plans a clip of the right part. Run with `node bench/topics.ts
 * [FOLDER …]`, where the folders hold talks with their topics: without any, those from which no
 * network has learnt. With `--failures` it tells each topic that went wrong.
 */
import { readdir } from 'node:fs/promises'
import { join } from 'node:path'
import { parseArgs } from 'node:util'

import { openOwnAreas } from '../packages/local-service/src/testing/own-areas.ts'
import { type JudgedTopic, judgeTalk } from './topics/judge-talk.ts'
import { readTalk } from './topics/talk.ts'

const TALKS = join(import.meta.dirname, 'topics')
const ENDING = /\.topics$/

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: { failures: { type: 'boolean' } },
})

const { areas, close } = await openOwnAreas(console.error)

async function judgeAll(folder: string): Promise<JudgedTopic[]> {
  const judged: JudgedTopic[] = []
  for (const file of (await readdir(folder)).filter((name) => ENDING.test(name)))
    judged.push(...(await judgeTalk(await readTalk(folder, file.replace(ENDING, '')), areas)))
  return judged
}

const folders = positionals.length > 0 ? positionals : [join(TALKS, 'known'), join(TALKS, 'fresh')]
try {
  for (const folder of folders) {
    const judged = await judgeAll(folder)
    const wrong = judged.filter(({ isRight }) => !isRight)
    const silent = wrong.filter(({ isInDoubt }) => !isInDoubt)
    if (values.failures)
      for (const { talk, topic, shown } of wrong) console.log(`${talk}: ${topic}\n  ${shown}`)
    const right = judged.length - wrong.length
    console.log(`${folder}: ${right} of ${judged.length} right, ${silent.length} wrong in silence`)
  }
} finally {
  await close()
}
